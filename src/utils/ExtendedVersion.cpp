/*
 * Parses, prints and orders version numbers. Both constructors fill the two lists in step, so that
 * an index means the same part as text and as a number. Ordering uses both lists, while printing,
 * hashing and equality use only the text.
 */
#include "utils/ExtendedVersion.h"

#include <algorithm>
#include <stdexcept>

#include "utils/StringExtension.h"

static int NotNegative(int number, std::string_view text) {
    // Zero is allowed. The text serves only the message.
    if (number < 0)
        throw std::out_of_range(Format("Negative version numbers like {} are not allowed!", text));
    return number;
}

ExtendedVersion::ExtendedVersion(const std::vector<int>& versionNumbers) {
    if (versionNumbers.empty()) throw std::invalid_argument("At least one version number must be specified!");
    for (int number : versionNumbers) {
        intRepresentation.push_back(NotNegative(number, ToText(number)));
        splitStringRepresentation.push_back(ToText(number));
    }
}

ExtendedVersion::ExtendedVersion(std::string_view version) {
    if (Trim(version).empty()) throw std::invalid_argument("Empty version string is not allowed!");
    // "1.02" is kept as "1" and "02" beside the numbers 1 and 2. A piece that isn't a number
    // throws invalid_argument, a negative one out_of_range.
    splitStringRepresentation = Split(version, VersionSeparator);
    for (const std::string& piece : splitStringRepresentation) {
        const std::optional<int> number = StringExtension::Parse<int>(piece);
        if (!number) throw std::invalid_argument("Can't parse version " + piece + "!");
        intRepresentation.push_back(NotNegative(*number, piece));
    }
}

std::string ExtendedVersion::StringRepresentation() const {
    return Join(splitStringRepresentation, std::string_view(&VersionSeparator, 1));
}

std::size_t ExtendedVersion::GetHashCode() const {
    std::size_t sum = 0;
    // Equal versions have equal texts and so equal sums. The order of the parts doesn't count: 1.2
    // and 2.1 share a hash.
    for (const std::string& piece : splitStringRepresentation) sum += std::hash<std::string>()(piece);
    return sum;
}

int ExtendedVersion::CompareTo(const ExtendedVersion& version) const {
    const std::size_t count = intRepresentation.size(), otherCount = version.intRepresentation.size();
    for (std::size_t i = 0; i < std::min(count, otherCount); ++i) {
        // Numbers go first, so 1.9 comes before 1.10. The text decides only between equal numbers:
        // "02" sorts before "2", which puts 1.02 before 1.2.
        if (intRepresentation[i] != version.intRepresentation[i])
            return intRepresentation[i] < version.intRepresentation[i] ? -1 : 1;
        const int textOrder = splitStringRepresentation[i].compare(version.splitStringRepresentation[i]);
        if (textOrder != 0) return textOrder < 0 ? -1 : 1;
    }
    // If all shared parts match, the shorter version comes first: 1.2 before 1.2.0.
    return count == otherCount ? 0 : count < otherCount ? -1 : 1;
}
