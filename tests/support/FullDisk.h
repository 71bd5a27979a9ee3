// Simulates a full disk: while a FullDisk exists, this process cannot write to files.
#pragma once

#include <sys/resource.h>

#include <csignal>

namespace qorv {

class FullDisk {
 public:
  FullDisk() {
    std::signal(SIGXFSZ, SIG_IGN);
    Limit(0);
  }
  ~FullDisk() { Limit(RLIM_INFINITY); }
  FullDisk(const FullDisk&) = delete;
  FullDisk& operator=(const FullDisk&) = delete;

 private:
  static void Limit(rlim_t a_bytes) {
    const rlimit size{a_bytes, RLIM_INFINITY};
    ::setrlimit(RLIMIT_FSIZE, &size);
  }
};

}  // namespace qorv
