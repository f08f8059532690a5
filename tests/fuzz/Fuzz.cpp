// The fuzzer's entry point. The environment variable READER names the reader that it tests.
#ifdef KESTREV_FUZZ

#include <cstdio>
#include <cstdlib>

#include "engine/core/Log.h"
#include "fuzz/Readers.h"

static DataReader ChosenReader() {
    const char* name = std::getenv("READER");
    const auto found = DataReaders().find(name ? name : "");
    if (found != DataReaders().end()) return found->second;
    std::fputs("The environment variable READER must be one of these:", stderr);
    for (const auto& [known, read] : DataReaders()) std::fprintf(stderr, " %s", known.c_str());
    std::fputs("\n", stderr);
    std::_Exit(2);  // the fuzzer would report a normal exit as a crash
}

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    static const DataReader read = ChosenReader();
    static const bool isQuiet = (Log::SetListener([](Log::Level, const std::string&) {}), true);
    try {
        if (isQuiet) read({reinterpret_cast<const char*>(data), size});
    } catch (const std::exception&) {
        // Readers may refuse damaged data.
    }
    return 0;
}

#endif
