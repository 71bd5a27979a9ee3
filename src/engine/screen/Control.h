// Base of what a player can use on a screen: buttons, toggles, sliders, text fields. It shows by its target's colour or
// sprite whether it is touched, pressed or switched off. What a fade group holds keeps its looks.
#pragma once

#include <string>

#include "engine/screen/PointerEvents.h"
#include "engine/screen/ScreenPart.h"
#include "engine/view/Sprite.h"

namespace qorv {

class Visual;

enum class ControlLook { Plain, Colors, Sprites };
QORV_ENUM(ControlLook)

// Multiplied with the target's own colour.
struct ControlColors {
  QORV_STRUCT(ControlColors)
  Color normal{1, 1, 1, 1};
  Color highlighted{1, 1, 1, 1};
  Color pressed{0.78f, 0.78f, 0.78f, 1};
  Color disabled{0.78f, 0.78f, 0.78f, 0.5f};
};

// Shown in place of the target's own sprite; none keeps it.
struct ControlSprites {
  QORV_STRUCT(ControlSprites)
  Ref<Sprite> highlighted;
  Ref<Sprite> pressed;
  Ref<Sprite> disabled;
};

class Control : public ScreenPart,
                public PointerDownHandler,
                public PointerUpHandler,
                public PointerEnterHandler,
                public PointerExitHandler {
  QORV_TYPE(Control, ScreenPart)
 public:
  // The own switch, beside Enabled().
  bool Interactive() const { return m_interactive; }
  void SetInteractive(bool a_interactive);
  // With all fade groups above, and enabled on a shown object.
  bool Usable() const;

  ControlLook Look() const { return m_look; }
  void SetLook(ControlLook a_look);
  void SetColors(const ControlColors& a_colors);
  const ControlSprites& Sprites() const { return m_sprites; }
  void SetSprites(ControlSprites a_sprites);
  // Where the look shows; none: the visual on the same object.
  Visual* Target() const;
  void SetTarget(Ref<Visual> a_target);

  void OnEnabled() override;
  void OnDisabled() override;
  void OnPointerDown(PointerData& a_data) override;
  void OnPointerUp(PointerData& a_data) override;
  void OnPointerEnter(PointerData& a_data) override;
  void OnPointerExit(PointerData& a_data) override;

 protected:
  enum class State { None, Normal, Highlighted, Pressed, Disabled };

  Control() = default;
  void OnFieldWritten() override;
  // Whether it can be used may have changed.
  void Refresh();
  // Running, and no fade group above is switched off.
  bool GroupsAllow() const;

 private:
  void Show(State a_state);

  bool m_interactive = true;
  ControlLook m_look = ControlLook::Colors;
  ControlColors m_colors;
  ControlSprites m_sprites;
  Ref<Visual> m_target;
  float m_pressedSize = 1;  // of the whole object while a finger presses it

  State m_shown = State::None;
  bool m_isPressed = false;
  bool m_isTouched = false;
};

}  // namespace qorv
