#pragma once

#include <sys/types.h>

#include <atomic>
#include <string>
#include <thread>

// The sample printer of the tools on a port of this machine: snmpd with the values of a printer.
class SamplePrinter {
public:
    // Of two settings for one object, such as "sysName NAME", the changed one counts.
    explicit SamplePrinter(const std::string& folder, const std::string& changes = "");
    ~SamplePrinter();
    SamplePrinter(const SamplePrinter&) = delete;
    SamplePrinter& operator=(const SamplePrinter&) = delete;

    // "127.0.0.1:<port>"
    const std::string& address() const { return address_; }
    int port() const { return port_; }

private:
    int port_ = 0;
    int portHolder_;
    std::string address_;
    pid_t process_;
};

// Stands before a printer and spoils what it says.
class BadLine {
public:
    // With OtherRequests, answers to another request come without end.
    enum class Fault { Silent, Rubbish, OtherRequests, Slow };

    // The first answers get through.
    BadLine(const SamplePrinter& printer, Fault fault, int goodAnswers = 0);
    ~BadLine();
    BadLine(const BadLine&) = delete;
    BadLine& operator=(const BadLine&) = delete;

    const std::string& address() const { return address_; }
    // How many questions came that got no good answer.
    int badlyAnswered() const { return badlyAnswered_; }

private:
    void run(int printerPort);

    const Fault fault_;
    int goodAnswers_;
    int socket_;
    std::string address_;
    std::atomic<int> badlyAnswered_ = 0;
    std::atomic<bool> ends_ = false;
    std::thread thread_;
};
