#include <gtest/gtest.h>

#include "support/TestFolders.h"

#ifdef __SANITIZE_ADDRESS__
// The leak check trips over the thread-local memory of libraries that are loaded while the test runs: graphics drivers.
extern "C" const char* __asan_default_options() {
  return "intercept_tls_get_addr=0";
}
#endif

int main(int a_count, char** a_arguments) {
  testing::InitGoogleTest(&a_count, a_arguments);
  qorv::TestFolders folders;
  return RUN_ALL_TESTS();
}
