#pragma once
// All functions that read data from outside, by name. `tools/fuzz` feeds them damaged data. What breaks one
// is kept in cases/, and the tests read it again.

#include <map>
#include <string>
#include <string_view>

using DataReader = void (*)(std::string_view data);  // refuses with an error, and never crashes or hangs
const std::map<std::string, DataReader, std::less<>>& DataReaders();
