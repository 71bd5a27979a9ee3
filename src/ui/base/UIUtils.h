// What every screen does to scene objects and animators: nothing happens for one that is missing or not ready, and a
// switch that stands as wanted is not touched, so calling these each frame costs a comparison.
#pragma once

#include <string>
#include <string_view>

#include "engine/animation/NameHash.h"
#include "platform/scene/GameObject_Extension.h"

namespace qorv {

class Animator;
class Control;
class FadeGroup;
class Label;
class LocalizationText;
class MadlibBlock;
class ScreenRect;
class ScrollView;
class Sprite;
class Toggle;
class Value;
class Visual;

class UIUtils {
 public:
  // The object's own switch, whatever its parents are.
  static void SetActive(const Ref<SceneObject>& a_object, bool a_active) {
    if (a_object && a_object->Active() != a_active) a_object->SetActive(a_active);
  }
  static void SetActive(const Ref<Component>& a_component, bool a_active) {
    if (a_component && a_component->Owner().Active() != a_active) a_component->Owner().SetActive(a_active);
  }
  static void SetEnabled(const Ref<Component>& a_component, bool a_enabled);
  static void SetInteractive(const Ref<Control>& a_control, bool a_interactive);
  static void SetIsOn(const Ref<Toggle>& a_toggle, bool a_isOn);
  static void SetOpacity(const Ref<FadeGroup>& a_group, float a_opacity);

  // Parameters and states by name or hash. Not ready: getters give false or 0.
  static void SetTrigger(const Ref<Animator>& a_animator, NameHash a_name);
  static void ResetTrigger(const Ref<Animator>& a_animator, NameHash a_name);
  static void SetBool(const Ref<Animator>& a_animator, NameHash a_name, bool a_value);
  static void SetInteger(const Ref<Animator>& a_animator, NameHash a_name, int32_t a_value);
  static void SetFloat(const Ref<Animator>& a_animator, NameHash a_name, float a_value);
  static void Play(const Ref<Animator>& a_animator, NameHash a_state);
  static bool GetBool(const Ref<Animator>& a_animator, NameHash a_name);
  static int32_t GetInteger(const Ref<Animator>& a_animator, NameHash a_name);
  static float GetFloat(const Ref<Animator>& a_animator, NameHash a_name);

  // Without arguments a localised label keeps those it has.
  static void SetText(const Ref<Visual>& a_label, const Ref<LocalizationText>& a_text,
                      const Ref<MadlibBlock>& a_madlibs = nullptr);
  static void SetPlainText(const Ref<Visual>& a_label, std::string a_text);
  static void SetMadlibArgs(const Ref<Visual>& a_label, const std::string& a_arg, const Value& a_value, bool a_refresh);

  // The first one of exactly that name on the parent or below it, hidden ones too.
  static void SetGameObjectActive(const Ref<SceneObject>& a_parent, std::string_view a_name, bool a_active);
  static void SetLabelText(const Ref<SceneObject>& a_parent, std::string_view a_name, std::string a_text);
  static void SetImage(const Ref<SceneObject>& a_parent, std::string_view a_name, Ref<Sprite> a_sprite);
  template <class T>
  static T* SetMonoBehaviorEnabled(const Ref<SceneObject>& a_parent, std::string_view a_name, bool a_enabled) {
    return GameObject_Extension::SetBehaviorEnabled<T>(a_parent, a_name, a_enabled);
  }

  static void DestroyAfter(const Ref<SceneObject>& a_object);  // in the next frame
  static void SetParentWorldPositionStays(const Ref<SceneObject>& a_object, const Ref<SceneObject>& a_parent);
  static void ResetTransform(const Ref<SceneObject>& a_object);
  static Bounds GetTotalBounds(const Ref<SceneObject>& a_object);

  // At once; ScrollRectUtils does it smoothly.
  static void CenterScrollRectToItem(const Ref<ScrollView>& a_scrollRect, const Ref<ScreenRect>& a_item);
  static void MoveScrollRectToItem(const Ref<ScrollView>& a_scrollRect, const Ref<ScreenRect>& a_item);

  static std::string ConvertNewLineCharacters(const std::string& a_text);
  static std::string FormatTime(float a_seconds, bool a_nice);
  static std::string ShortenTimeString(const std::string& a_text);
};

}  // namespace qorv
