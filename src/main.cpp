#include <cstdio>

int main() {
    std::puts("Kestrev " KESTREV_VERSION);
}
