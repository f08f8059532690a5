// The fuzzer's entry point. The environment variable READER names the reader that it tests.
#ifdef KESTREV_FUZZ

#include <cstdlib>

#include "engine/core/Log.h"
#include "fuzz/Readers.h"

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    static const DataReader read = DataReaders().find(std::string(std::getenv("READER")))->second;
    static const bool isQuiet = (Log::SetListener([](Log::Level, const std::string&) {}), true);
    try {
        if (isQuiet) read({reinterpret_cast<const char*>(data), size});
    } catch (const std::exception&) {
        // Readers may refuse damaged data.
    }
    return 0;
}

#endif
