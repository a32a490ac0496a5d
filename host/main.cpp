#include <cstdio>

int main() {
    std::puts("usage: printhost COMMAND");
}
