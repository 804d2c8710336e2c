#pragma once
#include <fcntl.h>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <atomic>
#include <cerrno>
#include <random>

// A disk that refuses what real ones refuse, and waits for nothing. For one source file of a test program: it stands
// before the system's own functions. Each of these is how many of a hundred attempts fail.
struct FailingDisk {
  inline static std::atomic<int> links = 0, folderSyncs = 0, writes = 0, removals = 0;
  // Nothing new finds a place; only what a file has reserved can still be written.
  inline static std::atomic<bool> isFull = false;
  static void Work() { links = 0, folderSyncs = 0, writes = 0, removals = 0, isFull = false; }

  static bool Refuses(int percent, int error) {
    static std::atomic<unsigned> attempts = 0;
    if (percent <= 0 || static_cast<int>(std::mt19937(++attempts)() % 100) >= percent) return false;
    errno = error;
    return true;
  }
  static bool HasPlace(int file, off_t end) {
    constexpr off_t block = 512;
    struct stat status{};
    if (!isFull || (fstat(file, &status) == 0 && end <= status.st_blocks * block)) return true;
    errno = ENOSPC;
    return false;
  }
  static bool IsFolder(int file) {
    struct stat status{};
    return fstat(file, &status) == 0 && S_ISDIR(status.st_mode);
  }
};

extern "C" {
int link(const char* from, const char* to) noexcept {
  if (FailingDisk::Refuses(FailingDisk::links, EACCES)) return -1;
  return static_cast<int>(syscall(SYS_linkat, AT_FDCWD, from, AT_FDCWD, to, 0));
}
int remove(const char* path) noexcept {
  if (FailingDisk::Refuses(FailingDisk::removals, EIO)) return -1;
  struct stat status{};
  const bool isFolder = lstat(path, &status) == 0 && S_ISDIR(status.st_mode);
  return static_cast<int>(syscall(SYS_unlinkat, AT_FDCWD, path, isFolder ? AT_REMOVEDIR : 0));
}
int fsync(int file) {
  return FailingDisk::IsFolder(file) && FailingDisk::Refuses(FailingDisk::folderSyncs, EINVAL) ? -1 : 0;
}
int fdatasync(int) { return 0; }
// A full disk takes a part before it refuses.
ssize_t write(int file, const void* bytes, size_t count) {
  if (file > 2 && FailingDisk::isFull) return errno = ENOSPC, -1;
  if (file > 2 && FailingDisk::Refuses(FailingDisk::writes, ENOSPC)) {
    if (count < 2 || count % 2) return -1;
    count /= 2;
  }
  return syscall(SYS_write, file, bytes, count);
}
int fallocate(int file, int mode, off_t offset, off_t count) {
  if (FailingDisk::isFull) return errno = ENOSPC, -1;
  return static_cast<int>(syscall(SYS_fallocate, file, mode, offset, count));
}
ssize_t pwrite(int file, const void* bytes, size_t count, off_t offset) {
  if (!FailingDisk::HasPlace(file, offset + static_cast<off_t>(count))) return -1;
  if (FailingDisk::Refuses(FailingDisk::writes, ENOSPC)) {
    if (count < 2 || count % 2) return -1;
    count /= 2;
  }
  return syscall(SYS_pwrite64, file, bytes, count, offset);
}
}
