#include <gtest/gtest.h>

int main(int a_count, char** a_arguments) {
  testing::InitGoogleTest(&a_count, a_arguments);
  return RUN_ALL_TESTS();
}
