#pragma once
// A version number of any length that remembers how each part was written: 1.02 comes before 1.2, and they
// are different versions.

#include <string>
#include <string_view>
#include <vector>

class ExtendedVersion {
public:
    static constexpr char VersionSeparator = '.';

    // Throw if the version is empty or not a number, or if a part is negative.
    explicit ExtendedVersion(const std::vector<int>& versionNumbers);
    explicit ExtendedVersion(std::string_view version);

    std::string StringRepresentation() const;
    std::string ToString() const { return StringRepresentation(); }
    ExtendedVersion Clone() const { return ExtendedVersion(intRepresentation); }  // 1.02 becomes 1.2
    std::size_t GetHashCode() const;

    int CompareTo(const ExtendedVersion& version) const;  // -1, 0 or 1
    bool operator==(const ExtendedVersion& version) const {
        return splitStringRepresentation == version.splitStringRepresentation;
    }
    auto operator<=>(const ExtendedVersion& version) const { return CompareTo(version) <=> 0; }

private:
    std::vector<std::string> splitStringRepresentation;  // as written
    std::vector<int> intRepresentation;                  // the same parts as numbers
};
