/*
 * Reports a failed check by throwing an exception that carries the expected and the actual value.
 * The comparing functions pass their result and both texts to Check, which throws only on failure.
 * The stack's addresses are gathered at the throw but turned into names only when StackTrace is
 * called.
 */
#include "dormant/Assertions.h"

#include <execinfo.h>

#include <cstdlib>
#include <memory>

#include "engine/core/Text.h"

namespace Assertions {

AssertionException::AssertionException(const std::string& message)
    : std::runtime_error(message), count(backtrace(frames.data(), int(frames.size()))) {}

const std::string& AssertionException::StackTrace() const {
    if (!stackTrace.empty()) return stackTrace;
    // The array and its strings are one malloc block, so a single free releases them all. On
    // failure the result is null, and the trace stays empty.
    const std::unique_ptr<char*, void (*)(void*)> names(backtrace_symbols(frames.data(), count), std::free);
    // Frame 0 is the exception's constructor.
    for (int i = 1; names && i < count; ++i) stackTrace += names.get()[i] + std::string("\n");
    return stackTrace;
}

static void Check(bool isRight, const Assert::Message& message, const char* expected,
                  const std::string& was) {
    if (isRight) return;
    // AreEquals(3, 5) without a message reports '3' as expected and '5' as found. A given message,
    // even an empty one, replaces the whole text.
    throw AssertionException(
        message.value_or(Format("Assertion exception.\nExpected: '{}'\nBut was: '{}'", expected, was)));
}

void Assert::IsTrue(bool condition, const Message& message) {
    Check(condition, message, "true", "false");
}
void Assert::IsNull(const void* object, const Message& message) {
    Check(!object, message, "null", object ? "an object" : "");
}
void Assert::IsNotNull(const void* object, const Message& message) {
    Check(object, message, "not null", "null");
}
void Assert::AreEquals(int expected, int actual, const Message& message) {
    Check(expected == actual, message, ToText(expected).c_str(), ToText(actual));
}
void Assert::Throw(const Message& message) {
    throw AssertionException(message.value_or("Assertion exception was thrown explicitly."));
}

}  // namespace Assertions
