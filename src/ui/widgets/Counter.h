// Animates a number in a label up or down to its value. A tap on the label, or hiding it, shows the final value
// immediately. Requires a label on the same object.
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

  // Raised when a run ends, even if Finish ends it early. Not raised if Set or another run replaces it.
  BoundEvent<> onEnd;

  int64_t Value() const { return m_value; }  // the final value, even while running
  void Set(int64_t a_value);                 // without animation
  void Run(int64_t a_from, int64_t a_to);
  void RunTo(int64_t a_to) { Run(m_shown, a_to); }
  // Ends the run. Buttons in .tree files can call it by name, so that a tap anywhere ends the run.
  void Finish();
  bool IsRunning() const { return m_isRunning; }

  void OnFrame() override;
  void OnDisabled() override { Finish(); }
  void OnPointerClick(PointerData&) override { Finish(); }

 private:
  void Show(int64_t a_value);

  std::string m_prefix;    // such as "+" or "×"
  std::string m_argument;  // argument of the localised text on the same object; empty: the label shows only the number
  float m_seconds = 0.8f;
  int64_t m_from = 0;
  int64_t m_value = 0;
  int64_t m_shown = 0;
  double m_begin = 0;
  bool m_isRunning = false;
};

}  // namespace qorv
