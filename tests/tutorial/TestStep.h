// A step that returns the results given by the test and records its calls: "+a" for Start, "a" for CheckResult and "-a"
// for CleanUp.
//
//   Authored<StatefulActionList>(R"({"m_actions": [{"type": "TestStep", "m_name": "a", "m_answers": "IS"}]})");
#pragma once

#include <string>

#include "tutorial/StatefulActionList.h"

namespace qorv {

class TestStep final : public StatefulAction {
  QORV_TYPE(TestStep, StatefulAction)
 public:
  static std::string s_calls;
  static std::string TakeCalls() { return std::exchange(s_calls, ""); }
  static inline bool s_canStart = true;

  bool CanStart() override { return s_canStart; }
  void Start() override;
  ActionResult CheckResult(GameInstance* a_game) override;
  void CleanUp() override;

 private:
  std::string m_name = "a";
  std::string m_answers = "S";  // the first letters of successive results; the last one is repeated
  bool m_throws = false;        // Start throws an exception
  bool m_cleanUpThrows = false;

  size_t m_next = 0;
};

}  // namespace qorv
