#pragma once
// Checks that raise an error of their own, with the way that led there.

#include <array>
#include <optional>
#include <stdexcept>
#include <string>

namespace Assertions {

class AssertionException : public std::runtime_error {
public:
    explicit AssertionException(const std::string& message);
    // A function a line, the innermost first; made when first asked for.
    const std::string& StackTrace() const;

private:
    std::array<void*, 32> frames;
    int count;
    mutable std::string stackTrace;
};

// Each takes a message of your own in place of the usual one.
namespace Assert {
using Message = std::optional<std::string>;
void IsTrue(bool condition, const Message& message = {});
void IsNull(const void* object, const Message& message = {});
void IsNotNull(const void* object, const Message& message = {});
void AreEquals(int expected, int actual, const Message& message = {});
[[noreturn]] void Throw(const Message& message = {});
}  // namespace Assert

}  // namespace Assertions
