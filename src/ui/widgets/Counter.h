// A number on a screen that runs to its value, so that the player sees what was won. It stands beside a label; a tap on
// it shows the end at once, and so does hiding it.
//
//   m_gold->Run(0, reward.gold);
#pragma once

#include <cstdint>
#include <string>

#include "engine/content/BoundEvent.h"
#include "engine/screen/PointerEvents.h"

namespace qorv {

class Counter final : public Component, public PointerClickHandler {
  QORV_TYPE(Counter, Component)
 public:
  Counter();
  ~Counter() override;

  // Once for each run, however it came to its end.
  BoundEvent<> onEnd;

  int64_t Value() const { return m_value; }  // where it will end
  void Set(int64_t a_value);                 // without running
  void Run(int64_t a_from, int64_t a_to);
  void RunTo(int64_t a_to) { Run(m_shown, a_to); }
  // For a tap anywhere: buttons and touch areas of the content call it by name.
  void Finish();
  bool IsRunning() const { return m_isRunning; }

  void OnFrame() override;
  void OnDisabled() override { Finish(); }
  void OnPointerClick(PointerData&) override { Finish(); }

 private:
  void Show(int64_t a_value);

  std::string m_prefix;    // "+", "×"
  std::string m_argument;  // of the localised text beside it; empty: the number is all there is
  float m_seconds = 0.8f;
  int64_t m_from = 0;
  int64_t m_value = 0;
  int64_t m_shown = 0;
  double m_begin = 0;
  bool m_isRunning = false;
};

}  // namespace qorv
