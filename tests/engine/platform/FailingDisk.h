#pragma once
#include <fcntl.h>
#include <sys/stat.h>
#include <sys/statfs.h>
#include <sys/statvfs.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <atomic>
#include <cerrno>
#include <random>

// Simulates a disk that fails like real ones, without delays. Include it in one source file of a test program: it
// replaces functions of the system. Each of these values is the percentage of attempts that fail.
struct FailingDisk {
  inline static std::atomic<int> links = 0, folderSyncs = 0, writes = 0, removals = 0;
  // A full disk: only space that a file has reserved can be written. Space that a file frees can be reserved again.
  inline static std::atomic<bool> isFull = false;
  inline static std::atomic<off_t> givenBack = 0;
  inline static std::atomic<bool> isAlmostFull = false;  // reports little free space, but accepts everything
  // Kills the program in the middle of this write, counted from now; 0: never.
  inline static std::atomic<int> lastWrite = 0;
  static void Work() { links = 0, folderSyncs = 0, writes = 0, removals = 0, isFull = isAlmostFull = false; }

  static bool Refuses(int percent, int error) {
    static std::atomic<unsigned> attempts = 0;
    if (percent <= 0 || static_cast<int>(std::mt19937(++attempts)() % 100) >= percent) return false;
    errno = error;
    return true;
  }
  static off_t Place(int file) {
    constexpr off_t block = 512;
    struct stat status{};
    return fstat(file, &status) == 0 ? status.st_blocks * block : 0;
  }
  static bool HasPlace(int file, off_t end) {
    if (!isFull || end <= Place(file)) return true;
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
// A full disk writes a part before it fails.
ssize_t write(int file, const void* bytes, size_t count) {
  if (file > 2 && FailingDisk::isFull) return errno = ENOSPC, -1;
  if (file > 2 && FailingDisk::Refuses(FailingDisk::writes, ENOSPC)) {
    if (count < 2 || count % 2) return -1;
    count /= 2;
  }
  return syscall(SYS_write, file, bytes, count);
}
int fallocate(int file, int mode, off_t offset, off_t count) {
  const off_t before = FailingDisk::Place(file);
  if (FailingDisk::isFull && offset + count > before + FailingDisk::givenBack) return errno = ENOSPC, -1;
  const auto result = static_cast<int>(syscall(SYS_fallocate, file, mode, offset, count));
  if (FailingDisk::isFull) FailingDisk::givenBack -= FailingDisk::Place(file) - before;
  return result;
}
int fstatvfs(int file, struct statvfs* disk) noexcept {
  struct statfs status{};
  const auto result = static_cast<int>(syscall(SYS_fstatfs, file, &status));
  disk->f_frsize = static_cast<unsigned long>(status.f_bsize);
  disk->f_bavail = FailingDisk::isAlmostFull ? 10 : status.f_bavail;
  return result;
}
int ftruncate(int file, off_t end) noexcept {
  const off_t before = FailingDisk::Place(file);
  const auto result = static_cast<int>(syscall(SYS_ftruncate, file, end));
  if (FailingDisk::isFull) FailingDisk::givenBack += before - FailingDisk::Place(file);
  return result;
}
ssize_t pwrite(int file, const void* bytes, size_t count, off_t offset) {
  if (FailingDisk::lastWrite > 0 && --FailingDisk::lastWrite == 0) {
    syscall(SYS_pwrite64, file, bytes, count / 2, offset);
    _exit(0);
  }
  if (!FailingDisk::HasPlace(file, offset + static_cast<off_t>(count))) return -1;
  if (FailingDisk::Refuses(FailingDisk::writes, ENOSPC)) {
    if (count < 2 || count % 2) return -1;
    count /= 2;
  }
  return syscall(SYS_pwrite64, file, bytes, count, offset);
}
}
