/*
 * Wraps the POSIX file calls. An object that owns a file descriptor reads, writes, flushes and
 * locks, and the functions of Files chain these steps and stop at the first that fails. Errors are
 * described from errno, so no other system call may come between a failure and its report. The
 * user folder and the folder lock are kept between calls.
 */
#include "engine/host/Files.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <memory>
#include <utility>

#include "engine/core/Log.h"

namespace {

// Empty until a folder is chosen; UserFolder then falls back to the default.
std::string userFolder;

class OpenFile {
public:
    // O_CLOEXEC keeps the descriptor, and with it a folder lock, from passing to programs that the
    // game starts.
    OpenFile(const std::string& path, int flags, mode_t mode = 0)
        : number(open(path.c_str(), flags | O_CLOEXEC, mode)) {}
    ~OpenFile() { Close(); }
    // A copy would close the same number twice, and by then it could belong to another file.
    OpenFile(const OpenFile&) = delete;
    OpenFile& operator=(const OpenFile&) = delete;

    bool IsOpen() const { return number >= 0; }
    // The system may accept only a part: if 4 of 10 bytes are written, the loop goes on with the
    // other 6.
    bool Write(std::string_view content) {
        while (!content.empty()) {
            ssize_t written = write(number, content.data(), content.size());
            if (written < 0 && errno == EINTR) continue;
            if (written < 0) return false;
            content.remove_prefix(std::size_t(written));
        }
        return true;
    }
    bool ReadAll(std::string& content) {
        char block[65536];
        for (;;) {
            ssize_t got = read(number, block, sizeof(block));
            if (got < 0 && errno == EINTR) continue;
            if (got <= 0) return got == 0;
            content.append(block, std::size_t(got));
        }
    }
    bool Flush() { return fsync(number) == 0; }
    // False only if another program holds the lock. Some file systems don't support locks: that counts as
    // success.
    bool Lock() { return flock(number, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK; }
    // Giving up the number first makes a second call, such as the destructor's, do nothing and
    // succeed.
    bool Close() {
        int closing = std::exchange(number, -1);
        return closing < 0 || close(closing) == 0;
    }

private:
    int number;
};

std::string FolderOf(const std::string& path) {
    // "a.txt" has an empty parent, which becomes "."; "/x/a.txt" gives "/x".
    std::string folder = std::filesystem::path(path).parent_path();
    return folder.empty() ? "." : folder;
}

// Logs each error only once, as failed saves are repeated every few seconds.
bool Fail(std::string_view what, const std::string& path) {
    Log::WriteOnce(Log::Level::Error, Format("{}: {}: {}", path, what, std::strerror(errno)));
    return false;
}

}  // namespace

std::optional<std::string> Files::Read(const std::string& path) {
    OpenFile file(path, O_RDONLY);
    std::string content;
    if (file.IsOpen() && file.ReadAll(content)) return content;
    // A missing file is an ordinary case and isn't logged.
    if (errno != ENOENT) Fail("can't be read", path);
    return {};
}

bool Files::WriteAtomically(const std::string& path, std::string_view content, bool isPrivate) {
    const std::string folder = FolderOf(path), beside = path + ".new";
    std::error_code ignored;  // any error shows when the file is opened
    std::filesystem::create_directories(folder, ignored);
    // A file left by an interrupted save would make O_EXCL fail. Creating a new one also matters
    // for privacy, as the mode has no effect on an existing file.
    unlink(beside.c_str());

    OpenFile file(beside, O_WRONLY | O_CREAT | O_EXCL, isPrivate ? 0600 : 0644);
    // The content must be on the disk before the rename: otherwise a power cut could leave an empty file.
    bool isWritten = file.IsOpen() && file.Write(content) && file.Flush() && file.Close();
    if (!isWritten || rename(beside.c_str(), path.c_str()) != 0) {
        // Comes before unlink, which could change errno.
        Fail("can't be written", path);
        unlink(beside.c_str());
        return false;
    }
    // Puts the rename itself on the disk. A failure here is ignored, as the new content is already
    // in place.
    OpenFile(folder, O_RDONLY | O_DIRECTORY).Flush();
    return true;
}

bool Files::Append(const std::string& path, std::string_view line) {
    OpenFile file(path, O_WRONLY | O_CREAT | O_APPEND, 0644);
    std::string whole(line);
    whole += '\n';  // a single write, so that lines of two programs can't mix
    return (file.IsOpen() && file.Write(whole) && file.Close()) || Fail("can't be written", path);
}

bool Files::Exists(const std::string& path) {
    return access(path.c_str(), F_OK) == 0;
}

bool Files::IsMissing(const std::string& path) {
    // Relies on the errno that Exists leaves behind. ENOTDIR means that a part of the path is a
    // file, so nothing can be below it.
    return !Exists(path) && (errno == ENOENT || errno == ENOTDIR);
}

bool Files::Delete(const std::string& path) {
    // For a missing file the result is false too, but without a log entry.
    return unlink(path.c_str()) == 0 || (errno != ENOENT && Fail("can't be deleted", path));
}

std::string Files::RenameDamaged(const std::string& damaged) {
    std::string aside;
    // Counts up to a free name, as renaming would replace a file that was kept earlier.
    for (int number = 1; aside.empty() || Exists(aside); ++number)
        aside = damaged + ".damaged-" + ToText(number);
    std::error_code failed;
    std::filesystem::rename(damaged, aside, failed);
    return failed ? damaged : aside;
}

bool Files::LockFolder(const std::string& folder) {
    static std::unique_ptr<OpenFile> locked;
    // Must come before the new lock: a second descriptor for the same folder would conflict with
    // our own lock.
    locked = nullptr;
    if (folder.empty()) return true;
    locked = std::make_unique<OpenFile>(folder, O_RDONLY | O_DIRECTORY);
    // A folder that can't be opened counts as success, as no other program is known to hold it.
    return !locked->IsOpen() || locked->Lock();
}

std::string Files::UserFolder() {
    if (userFolder.empty()) {
        const char* data = std::getenv("XDG_DATA_HOME");
        const char* home = std::getenv("HOME");
        // The XDG standard says to ignore relative paths.
        std::string base = data && data[0] == '/' ? data : std::string(home ? home : ".") + "/.local/share";
        SetUserFolder(base + "/" + program_invocation_short_name);
    }
    return userFolder;
}

void Files::SetUserFolder(const std::string& folder) {
    userFolder = folder;
    if (folder.empty()) return;
    std::error_code error;
    std::filesystem::create_directories(FolderOf(folder), error);
    // Only the last folder is closed to other users. One that exists keeps its permissions.
    if (mkdir(folder.c_str(), 0700) != 0 && errno != EEXIST) Fail("the folder can't be created", folder);
}
