#include "engine/screen/Control.h"

#include "engine/screen/Effects.h"
#include "engine/screen/Picture.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_ENUM(ControlLook) {
  type.Namespace("Engine");
  QORV_MEMBERS(ControlLook, Plain, Colors, Sprites);
}

QORV_DESCRIBE_STRUCT(ControlColors) {
  type.Namespace("Engine");
  QORV_FIELDS(normal, highlighted, pressed, disabled);
}

QORV_DESCRIBE_STRUCT(ControlSprites) {
  type.Namespace("Engine");
  QORV_FIELDS(highlighted, pressed, disabled);
}

QORV_DESCRIBE(Control) {
  type.Namespace("Engine");
  type.Add("interactive", &Self::m_interactive).Then<&ScreenPart::FieldWasWritten>();
  type.Add("look", &Self::m_look).Then<&ScreenPart::FieldWasWritten>();
  type.Add("colors", &Self::m_colors).Then<&ScreenPart::FieldWasWritten>();
  type.Add("sprites", &Self::m_sprites).Then<&ScreenPart::FieldWasWritten>();
  type.Add("target", &Self::m_target).Then<&ScreenPart::FieldWasWritten>();
  type.Add("pressedSize", &Self::m_pressedSize).Then<&ScreenPart::FieldWasWritten>();
}

void Control::SetInteractive(bool a_interactive) {
  if (m_interactive == a_interactive) return;
  m_interactive = a_interactive;
  Refresh();
}

bool Control::Usable() const {
  return m_interactive && GroupsAllow();
}

bool Control::GroupsAllow() const {
  if (!Running()) return false;
  for (const SceneObject* object = &Owner(); object; object = object->Parent()) {
    const FadeGroup* group = object->Get<FadeGroup>();
    if (group && group->Enabled() && !group->Interactive()) return false;
  }
  return true;
}

void Control::SetLook(ControlLook a_look) {
  if (m_look == a_look) return;
  Show(State::None);
  m_look = a_look;
  Refresh();
}

void Control::SetColors(const ControlColors& a_colors) {
  m_colors = a_colors;
  OnFieldWritten();
}

void Control::SetSprites(ControlSprites a_sprites) {
  m_sprites = std::move(a_sprites);
  OnFieldWritten();
}

Visual* Control::Target() const {
  return m_target ? m_target.Get() : Get<Visual>();
}

void Control::SetTarget(Ref<Visual> a_target) {
  Show(State::None);
  m_target = std::move(a_target);
  Refresh();
}

void Control::OnEnabled() {
  ScreenPart::OnEnabled();
  m_shown = State::None;
  Refresh();
}

void Control::OnDisabled() {
  ScreenPart::OnDisabled();
  m_isPressed = m_isTouched = false;
  Show(State::Normal);
}

void Control::OnFieldWritten() {
  m_shown = State::None;
  Refresh();
}

void Control::OnPointerDown(PointerData&) {
  m_isPressed = true;
  Refresh();
}

void Control::OnPointerUp(PointerData&) {
  m_isPressed = false;
  Refresh();
}

void Control::OnPointerEnter(PointerData&) {
  m_isTouched = true;
  Refresh();
}

void Control::OnPointerExit(PointerData&) {
  m_isTouched = false;
  Refresh();
}

void Control::Refresh() {
  if (!Owner().Shown()) return;
  State state = State::Normal;
  if (!m_interactive) {
    state = State::Disabled;
  } else if (m_isTouched && GroupsAllow()) {
    // If the finger has left the control, releasing it is not a click.
    state = m_isPressed ? State::Pressed : State::Highlighted;
  }
  if (state != m_shown) Show(state);
}

void Control::Show(State a_state) {
  if (m_pressedSize != 1) {
    const float size = a_state == State::Pressed ? m_pressedSize : 1;
    Owner().SetLocalScale({size, size, 1});
  }
  m_shown = a_state;
  auto choose = [a_state]<class T>(const T& a_normal, const T& a_highlighted, const T& a_pressed,
                                   const T& a_disabled) -> const T& {
    switch (a_state) {
      case State::Highlighted:
        return a_highlighted;
      case State::Pressed:
        return a_pressed;
      case State::Disabled:
        return a_disabled;
      default:
        return a_normal;
    }
  };
  Visual* target = Target();
  if (!target) return;
  if (m_look == ControlLook::Colors) {
    target->SetTint(a_state == State::None
                        ? Color::White
                        : choose(m_colors.normal, m_colors.highlighted, m_colors.pressed, m_colors.disabled));
  } else if (m_look == ControlLook::Sprites) {
    if (auto* picture = As<Picture>(target)) {
      picture->SetOverlay(choose(Ref<Sprite>(), m_sprites.highlighted, m_sprites.pressed, m_sprites.disabled));
    }
  }
}

}  // namespace qorv
