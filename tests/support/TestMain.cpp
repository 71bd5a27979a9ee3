#include <gtest/gtest.h>

#include "support/TestFolders.h"

#ifdef __SANITIZE_ADDRESS__
// The leak check trips over the thread-local memory of libraries that are loaded while the test runs: graphics drivers.
extern "C" const char* __asan_default_options() {
  return "intercept_tls_get_addr=0";
}
#endif

// Nobody cuts the power of a test, and a busy disk takes long to be sure of each file.
extern "C" int fsync(int) {
  return 0;
}
extern "C" int fdatasync(int) {
  return 0;
}

int main(int a_count, char** a_arguments) {
  testing::InitGoogleTest(&a_count, a_arguments);
  qorv::TestFolders folders;
  return RUN_ALL_TESTS();
}
