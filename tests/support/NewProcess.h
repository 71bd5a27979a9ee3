// Runs a function in a child process, for state that is initialized once per process. Failures in the child fail the
// test. Must be called before the test starts threads.
#pragma once

#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

namespace qorv {

template <class Function>
void InNewProcess(Function a_function) {
  pid_t child = fork();
  if (child == 0) {
    a_function();
    _exit(testing::Test::HasFailure() ? 1 : 0);
  }
  int status = 0;
  waitpid(child, &status, 0);
  EXPECT_EQ(status, 0);
}

}  // namespace qorv
