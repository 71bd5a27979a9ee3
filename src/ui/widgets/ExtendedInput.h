// Distinguishes short clicks, double clicks and long presses on a control.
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

  BoundEvent<> onShortClick;   // raised for both clicks of a double click, too
  BoundEvent<> onDoubleClick;  // raised when the second press begins
  BoundEvent<> onLongPress;    // raised while the finger is still down
  BoundEvent<> onLongPressUp;

  // Triggers that are set on the animator of the same object.
  std::string shortClickTrigger = "ShortClick";
  std::string doubleClickTrigger = "DoubleClick";
  std::string longPressTrigger = "LongPress";
  bool checkDoubleClick = true;
  float doubleClickTime = 0.3f;  // maximum seconds between the beginnings of two presses
  bool checkLongPress = true;
  float pressTime = 0.25f;  // seconds after which a press counts as long

  void OnPointerDown(PointerData& a_data) override;
  void OnPointerUp(PointerData& a_data) override;
  void OnPointerExit(PointerData& a_data) override;

  void OnStarted() override;
  void OnFrame() override;

 private:
  bool isPointerDown = false;
  bool longPressStarted = false;
  double startTime = 0;
  double lastClickStartTime = 0;
  Ref<Animator> animator;
};

}  // namespace qorv
