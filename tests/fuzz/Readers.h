#pragma once
// All functions that read data from outside, by name. `tools/fuzz` feeds them damaged data. What breaks one
// is kept in cases/, and the tests read it again.

#include <map>
#include <string>
#include <string_view>

// May throw an exception if the data are invalid, but must never crash or hang.
using DataReader = void (*)(std::string_view data);
const std::map<std::string, DataReader, std::less<>>& DataReaders();
