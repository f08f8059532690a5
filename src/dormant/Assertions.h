#pragma once
// Assertions that throw an exception with a stack trace.

#include <array>
#include <optional>
#include <stdexcept>
#include <string>

namespace Assertions {

class AssertionException : public std::runtime_error {
public:
    explicit AssertionException(const std::string& message);
    // One function per line, innermost first. Built by the first call.
    const std::string& StackTrace() const;

private:
    std::array<void*, 32> frames;
    int count;
    mutable std::string stackTrace;
};

// `message` replaces the default message.
namespace Assert {
using Message = std::optional<std::string>;
void IsTrue(bool condition, const Message& message = {});
void IsNull(const void* object, const Message& message = {});
void IsNotNull(const void* object, const Message& message = {});
void AreEquals(int expected, int actual, const Message& message = {});
[[noreturn]] void Throw(const Message& message = {});
}  // namespace Assert

}  // namespace Assertions
