#include <gtest/gtest.h>

#include "support/TestFolders.h"

int main(int a_count, char** a_arguments) {
  testing::InitGoogleTest(&a_count, a_arguments);
  qorv::TestFolders folders;
  return RUN_ALL_TESTS();
}
