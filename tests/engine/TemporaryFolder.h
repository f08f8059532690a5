/*
 * Creates a uniquely named directory under the system's temporary path and removes it with all its
 * contents on destruction.
 */
#pragma once
// A new folder that is deleted with this object.

#include <filesystem>
#include <string>

class TemporaryFolder {
public:
    TemporaryFolder() {
        path = std::filesystem::temp_directory_path() / "kestrev-test-XXXXXX";
        // mkdtemp replaces the X's in place, so path then holds the real name.
        if (!mkdtemp(path.data())) throw std::runtime_error("no temporary folder");
    }
    ~TemporaryFolder() { std::filesystem::remove_all(path); }
    // Two owners would delete the same folder.
    TemporaryFolder(const TemporaryFolder&) = delete;
    TemporaryFolder& operator=(const TemporaryFolder&) = delete;
    std::string operator/(const std::string& name) const { return path + "/" + name; }
    const std::string& Path() const { return path; }

private:
    std::string path;
};
