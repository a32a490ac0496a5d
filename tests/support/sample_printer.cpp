#include "support/sample_printer.h"

#include <arpa/inet.h>
#include <signal.h>
#include <sys/prctl.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <stdexcept>

namespace {

using std::chrono::milliseconds;

sockaddr_in localAddress(int port) {
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    address.sin_port = htons(static_cast<std::uint16_t>(port));
    return address;
}

// Tests that run at the same time must not meet each other's printers, and the port is free for a
// moment before the printer has it. So it is none that the system gives to sockets by itself, and a
// TCP socket of the same number, which the printer has no use for, keeps it from other tests.
int holdPort(int& port) {
    constexpr int first = 20000;
    constexpr int count = 10000;
    const int holder = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    for (int i = 0; i < count; ++i) {
        port = first + (getpid() + i) % count;
        const sockaddr_in address = localAddress(port);
        if (bind(holder, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0)
            return holder;
    }
    close(holder);
    throw std::runtime_error("no port is free");
}

// Receiving gives up after a moment.
int openSocket(int& port) {
    const int handle = socket(AF_INET, SOCK_DGRAM, 0);
    const timeval moment{0, 100000};
    setsockopt(handle, SOL_SOCKET, SO_RCVTIMEO, &moment, sizeof moment);
    sockaddr_in address = localAddress(0);
    socklen_t size = sizeof address;
    if (bind(handle, reinterpret_cast<sockaddr*>(&address), size) != 0 ||
        getsockname(handle, reinterpret_cast<sockaddr*>(&address), &size) != 0)
        throw std::runtime_error("no port is free");
    port = ntohs(address.sin_port);
    return handle;
}

std::string addressOf(int port) {
    return "127.0.0.1:" + std::to_string(port);
}

// Its answer; empty when none comes.
std::string ask(int port, const std::string& question) {
    int ownPort = 0;
    const int handle = openSocket(ownPort);
    const sockaddr_in printer = localAddress(port);
    sendto(handle, question.data(), question.size(), 0, reinterpret_cast<const sockaddr*>(&printer),
           sizeof printer);
    std::string answer(2000, '\0');
    const ssize_t size = recv(handle, answer.data(), answer.size(), 0);
    close(handle);
    answer.resize(size > 0 ? static_cast<std::size_t>(size) : 0);
    return answer;
}

// A request for sysName.0 with the community "public".
constexpr char nameRequest[] =
    "\x30\x26\x02\x01\x00\x04\x06public\xA0\x19\x02\x01\x01\x02\x01\x00\x02\x01\x00"
    "\x30\x0E\x30\x0C\x06\x08\x2B\x06\x01\x02\x01\x01\x05\x00\x05\x00";

// The number stands behind the packet's type and the two lengths.
void changeRequestId(std::string& answer) {
    constexpr char getResponse = '\xA2';
    answer.at(answer.find(getResponse) + 4) ^= 1;
}

}  // namespace

SamplePrinter::SamplePrinter(const std::string& folder, const std::string& changes) {
    std::stringstream settings;
    // The last setting of an object counts.
    settings << std::ifstream(SAMPLE_PRINTER).rdbuf() << changes << "\n";
    std::filesystem::create_directories(folder);
    const std::string file = folder + "/printer.conf";
    std::ofstream(file) << settings.str();

    portHolder_ = holdPort(port_);
    address_ = addressOf(port_);
    process_ = fork();
    if (process_ == 0) {
        // Also when the test doesn't come to its end.
        prctl(PR_SET_PDEATHSIG, SIGTERM);
        // It reads no other settings and keeps its notes here.
        setenv("MIBS", "", 1);
        setenv("SNMP_PERSISTENT_DIR", folder.c_str(), 1);
        execl("/usr/sbin/snmpd", "snmpd", "-f", "-C", "-c", file.c_str(), "-Lf",
              (folder + "/printer.log").c_str(), ("udp:" + address_).c_str(),
              ("udp6:[::1]:" + std::to_string(port_)).c_str(), nullptr);
        _exit(1);
    }
    const std::string question(nameRequest, sizeof nameRequest - 1);
    for (int attempt = 0; ask(port_, question).empty(); ++attempt) {
        if (attempt == 100)
            throw std::runtime_error("the sample printer doesn't start");
        std::this_thread::sleep_for(milliseconds(50));
    }
}

SamplePrinter::~SamplePrinter() {
    kill(process_, SIGTERM);
    waitpid(process_, nullptr, 0);
    close(portHolder_);
}

BadLine::BadLine(const SamplePrinter& printer, Fault fault, int goodAnswers)
    : fault_(fault), goodAnswers_(goodAnswers) {
    int port = 0;
    socket_ = openSocket(port);
    address_ = addressOf(port);
    thread_ = std::thread([this, printerPort = printer.port()] { run(printerPort); });
}

BadLine::~BadLine() {
    ends_ = true;
    thread_.join();
    close(socket_);
}

void BadLine::run(int printerPort) {
    while (!ends_) {
        std::string question(2000, '\0');
        sockaddr_in sender{};
        socklen_t senderSize = sizeof sender;
        const ssize_t size = recvfrom(socket_, question.data(), question.size(), 0,
                                      reinterpret_cast<sockaddr*>(&sender), &senderSize);
        if (size <= 0)
            continue;
        question.resize(static_cast<std::size_t>(size));
        std::string answer = ask(printerPort, question);
        if (answer.empty())
            continue;
        if (--goodAnswers_ < 0) {
            ++badlyAnswered_;
            if (fault_ == Fault::Silent)
                continue;
            if (fault_ == Fault::Rubbish)
                answer.replace(answer.size() / 2, answer.size(), 40, '\xFF');
            else if (fault_ == Fault::OtherRequests)
                changeRequestId(answer);
            else
                std::this_thread::sleep_for(milliseconds(300));
        }
        do {
            sendto(socket_, answer.data(), answer.size(), 0, reinterpret_cast<sockaddr*>(&sender),
                   senderSize);
        } while (fault_ == Fault::OtherRequests && goodAnswers_ < 0 && !ends_);
    }
}
