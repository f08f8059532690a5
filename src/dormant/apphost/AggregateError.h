#pragma once
// Several exceptions in one, for code that continues after an error and reports all errors at the end.

#include <exception>
#include <stdexcept>
#include <string>
#include <vector>

class AggregateError : public std::runtime_error {
public:
    AggregateError(const std::string& message, std::vector<std::exception_ptr> errors)
        : std::runtime_error(message + Texts(errors)), Errors(std::move(errors)) {}

    std::vector<std::exception_ptr> Errors;

private:
    static std::string Texts(const std::vector<std::exception_ptr>& errors) {
        std::string texts;
        for (const std::exception_ptr& error : errors) {
            try {
                std::rethrow_exception(error);
            } catch (const std::exception& known) {
                texts += std::string(" (") + known.what() + ")";
            } catch (...) {
                texts += " (unknown)";
            }
        }
        return texts;
    }
};
