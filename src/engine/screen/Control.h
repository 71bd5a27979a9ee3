// Base class of interactive elements: buttons, toggles, sliders, text fields. The colour or sprite of its target shows
// whether the control is touched, pressed or disabled. Disabling it through a FadeGroup does not change its look.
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

// Sprites that replace the target's own one; null keeps it.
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
  // The control's own setting, which is independent of Enabled.
  bool Interactive() const { return m_interactive; }
  void SetInteractive(bool a_interactive);
  // True if the control is interactive, enabled and shown, and no FadeGroup above it disables it.
  bool Usable() const;

  ControlLook Look() const { return m_look; }
  void SetLook(ControlLook a_look);
  void SetColors(const ControlColors& a_colors);
  const ControlSprites& Sprites() const { return m_sprites; }
  void SetSprites(ControlSprites a_sprites);
  // The visual that shows the state of the control. By default, the one on the same object.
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
  // Updates the look. Must be called when the state may have changed.
  void Refresh();
  // True if the control is enabled and shown, and no FadeGroup above it disables it.
  bool GroupsAllow() const;

 private:
  void Show(State a_state);

  bool m_interactive = true;
  ControlLook m_look = ControlLook::Colors;
  ControlColors m_colors;
  ControlSprites m_sprites;
  Ref<Visual> m_target;
  float m_pressedSize = 1;  // scale of the object while it is pressed

  State m_shown = State::None;
  bool m_isPressed = false;
  bool m_isTouched = false;
};

}  // namespace qorv
