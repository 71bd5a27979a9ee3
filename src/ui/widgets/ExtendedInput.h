// Tells short clicks, double clicks and long presses on a control apart.
#pragma once

#include <string>

#include "engine/content/BoundEvent.h"
#include "engine/screen/PointerEvents.h"

namespace qorv {

class Animator;

class ExtendedInput : public Component, public PointerDownHandler, public PointerUpHandler, public PointerExitHandler {
  QORV_TYPE(ExtendedInput, Component)
 public:
  ExtendedInput();
  ~ExtendedInput() override;

  BoundEvent<> onShortClick;   // for each press of a double click, too
  BoundEvent<> onDoubleClick;  // at the second press
  BoundEvent<> onLongPress;    // while the finger is still down
  BoundEvent<> onLongPressUp;

  // Triggers of the animator on the same object.
  std::string shortClickTrigger = "ShortClick";
  std::string doubleClickTrigger = "DoubleClick";
  std::string longPressTrigger = "LongPress";
  bool checkDoubleClick = true;
  float doubleClickTime = 0.3f;  // seconds from one press to the next
  bool checkLongPress = true;
  float pressTime = 0.25f;  // seconds from which a press is long

  void OnPointerDown(PointerData& a_data) override;
  void OnPointerUp(PointerData& a_data) override;
  void OnPointerExit(PointerData& a_data) override;

  void OnStarted() override;
  void OnFrame() override;

 private:
  bool isPointerDown = false;
  bool longPressStarted = false;
  float startTime = 0;
  float lastClickStartTime = 0;
  Ref<Animator> animator;
};

}  // namespace qorv
