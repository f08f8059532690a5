#pragma once
// Everything that reads data which isn't ours, by name. `tools/fuzz` feeds them with damaged data; what it
// found lies in cases/ and is read again by the tests.

#include <map>
#include <string>
#include <string_view>

using DataReader = void (*)(std::string_view data);  // refuses with an error, and never crashes or hangs
const std::map<std::string, DataReader, std::less<>>& DataReaders();
