/*
 * Adds each call to the shared s_calls before throwing, so that tests can check the order of calls
 * even when a step fails.
 */
#include "tests/tutorial/TestStep.h"

#include <stdexcept>

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(TestStep) {
  QORV_FIELDS(m_name, m_answers, m_throws, m_cleanUpThrows);
}

std::string TestStep::s_calls;

void TestStep::Start() {
  // Lets a reused step give its answers again from the first.
  m_next = 0;
  s_calls += "+" + m_name + " ";
  if (m_throws) throw std::runtime_error("broken");
}

void TestStep::CleanUp() {
  s_calls += "-" + m_name + " ";
  if (m_cleanUpThrows) throw std::runtime_error("broken");
}

StatefulAction::ActionResult TestStep::CheckResult(GameInstance* /*a_game*/) {
  s_calls += m_name + " ";
  // With "IS" the index goes 0, 1, 1 and so on. m_answers needs at least one letter.
  const char answer = m_answers[std::min(m_next++, m_answers.size() - 1)];
  return answer == 'I' ? InProgress : answer == 'S' ? Succeeded : Failed;
}

}  // namespace qorv
