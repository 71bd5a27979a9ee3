#include "ui/base/UIUtils.h"

#include "engine/animation/Animator.h"
#include "engine/screen/Effects.h"
#include "engine/screen/Label.h"
#include "engine/screen/ScrollView.h"
#include "engine/screen/Toggle.h"
#include "foundation/text/String_Extension.h"
#include "localisation/LocalizationText.h"
#include "localisation/MadlibBlock.h"
#include "localisation/MaskableGraphic_Extension.h"
#include "platform/scene/Control_Extensions.h"
#include "platform/scene/ScrollRect_Extension.h"
#include "platform/scene/Transform_Extension.h"

namespace qorv {

void UIUtils::SetEnabled(const Ref<Component>& a_component, bool a_enabled) {
  Behaviour_Extension::SetEnabled(a_component, a_enabled);
}
void UIUtils::SetInteractive(const Ref<Control>& a_control, bool a_interactive) {
  Selectable_Extension::SetInteractive(a_control, a_interactive);
}
void UIUtils::SetIsOn(const Ref<Toggle>& a_toggle, bool a_isOn) {
  Toggle_Extension::SetIsOn(a_toggle, a_isOn);
}

void UIUtils::SetOpacity(const Ref<FadeGroup>& a_group, float a_opacity) {
  if (a_group) a_group->SetOpacity(a_opacity);
}

void UIUtils::SetTrigger(const Ref<Animator>& a_animator, NameHash a_name) {
  if (a_animator) a_animator->Trigger(a_name);
}
void UIUtils::ResetTrigger(const Ref<Animator>& a_animator, NameHash a_name) {
  if (a_animator) a_animator->ResetTrigger(a_name);
}
void UIUtils::SetBool(const Ref<Animator>& a_animator, NameHash a_name, bool a_value) {
  if (a_animator) a_animator->Set(a_name, a_value);
}
void UIUtils::SetInteger(const Ref<Animator>& a_animator, NameHash a_name, int32_t a_value) {
  if (a_animator) a_animator->Set(a_name, a_value);
}
void UIUtils::SetFloat(const Ref<Animator>& a_animator, NameHash a_name, float a_value) {
  if (a_animator) a_animator->Set(a_name, a_value);
}
void UIUtils::Play(const Ref<Animator>& a_animator, NameHash a_state) {
  if (a_animator) a_animator->Play(a_state);
}
bool UIUtils::GetBool(const Ref<Animator>& a_animator, NameHash a_name) {
  return a_animator && a_animator->GetBool(a_name);
}
int32_t UIUtils::GetInteger(const Ref<Animator>& a_animator, NameHash a_name) {
  return a_animator ? a_animator->GetInt(a_name) : 0;
}
float UIUtils::GetFloat(const Ref<Animator>& a_animator, NameHash a_name) {
  return a_animator ? a_animator->GetFloat(a_name) : 0;
}

void UIUtils::SetText(const Ref<Visual>& a_label, const Ref<LocalizationText>& a_text,
                      const Ref<MadlibBlock>& a_madlibs) {
  MaskableGraphic_Extension::SetText(a_label, a_text.Get(), a_madlibs.Get());
}
void UIUtils::SetPlainText(const Ref<Visual>& a_label, std::string a_text) {
  if (auto* label = As<Label>(a_label.Get())) label->SetText(std::move(a_text));
}
void UIUtils::SetMadlibArgs(const Ref<Visual>& a_label, const std::string& a_arg, const Value& a_value,
                            bool a_refresh) {
  MaskableGraphic_Extension::SetMadlibArgs(a_label, a_arg, a_value, a_refresh);
}

void UIUtils::SetGameObjectActive(const Ref<SceneObject>& a_parent, std::string_view a_name, bool a_active) {
  GameObject_Extension::SetChildObjectActive(a_parent, a_name, a_active);
}
void UIUtils::SetLabelText(const Ref<SceneObject>& a_parent, std::string_view a_name, std::string a_text) {
  GameObject_Extension::SetLabelText(a_parent, a_name, std::move(a_text));
}
void UIUtils::SetImage(const Ref<SceneObject>& a_parent, std::string_view a_name, Ref<Sprite> a_sprite) {
  GameObject_Extension::SetImage(a_parent, a_name, std::move(a_sprite));
}

void UIUtils::DestroyAfter(const Ref<SceneObject>& a_object) {
  GameObject_Extension::DestroyAfter(a_object);
}
void UIUtils::SetParentWorldPositionStays(const Ref<SceneObject>& a_object, const Ref<SceneObject>& a_parent) {
  Transform_Extension::SetParentWorldPositionStays(a_object, a_parent);
}
void UIUtils::ResetTransform(const Ref<SceneObject>& a_object) {
  Transform_Extension::Reset(a_object);
}
Bounds UIUtils::GetTotalBounds(const Ref<SceneObject>& a_object) {
  return GameObject_Extension::GetTotalBounds(a_object);
}

void UIUtils::CenterScrollRectToItem(const Ref<ScrollView>& a_scrollRect, const Ref<ScreenRect>& a_item) {
  ScrollRect_Extension::CenterToItem(a_scrollRect, a_item);
}
void UIUtils::MoveScrollRectToItem(const Ref<ScrollView>& a_scrollRect, const Ref<ScreenRect>& a_item) {
  ScrollRect_Extension::MoveToItem(a_scrollRect, a_item);
}

std::string UIUtils::ConvertNewLineCharacters(const std::string& a_text) {
  return String_Extension::ConvertNewLineCharacters(a_text);
}
std::string UIUtils::FormatTime(float a_seconds, bool a_nice) {
  return String_Extension::FormatTime(a_seconds, a_nice);
}
std::string UIUtils::ShortenTimeString(const std::string& a_text) {
  return String_Extension::ToShortTimeString(a_text);
}

}  // namespace qorv
