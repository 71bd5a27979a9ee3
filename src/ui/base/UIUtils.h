// Helpers for scene objects, animators and widgets. They do nothing if the object is null or not ready, and skip values
// that are already set, so they are cheap enough to call every frame.
#pragma once

#include <string>
#include <string_view>

#include "engine/animation/NameHash.h"
#include "platform/scene/GameObject_Extension.h"

namespace qorv {

class Animator;
class Control;
class FadeGroup;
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
  // Sets the object's own active flag; its parents do not matter.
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

  // Animator parameters and states, by name or hash. The getters return false or 0 if the animator is null or not
  // ready.
  static void SetTrigger(const Ref<Animator>& a_animator, NameHash a_name);
  static void ResetTrigger(const Ref<Animator>& a_animator, NameHash a_name);
  static void SetBool(const Ref<Animator>& a_animator, NameHash a_name, bool a_value);
  static void SetInteger(const Ref<Animator>& a_animator, NameHash a_name, int32_t a_value);
  static void SetFloat(const Ref<Animator>& a_animator, NameHash a_name, float a_value);
  static void Play(const Ref<Animator>& a_animator, NameHash a_state);
  static bool GetBool(const Ref<Animator>& a_animator, NameHash a_name);
  static int32_t GetInteger(const Ref<Animator>& a_animator, NameHash a_name);
  static float GetFloat(const Ref<Animator>& a_animator, NameHash a_name);

  // Without a_madlibs, a localised label keeps its current arguments.
  static void SetText(const Ref<Visual>& a_label, const Ref<LocalizationText>& a_text,
                      const Ref<MadlibBlock>& a_madlibs = nullptr);
  static void SetPlainText(const Ref<Visual>& a_label, std::string a_text);
  static void SetMadlibArgs(const Ref<Visual>& a_label, const std::string& a_arg, const Value& a_value, bool a_refresh);

  // Finds the first object with exactly this name, a_parent itself included. Inactive objects are found, too.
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

  // Scrolls immediately; ScrollRectUtils can scroll smoothly.
  static void CenterScrollRectToItem(const Ref<ScrollView>& a_scrollRect, const Ref<ScreenRect>& a_item);
  static void MoveScrollRectToItem(const Ref<ScrollView>& a_scrollRect, const Ref<ScreenRect>& a_item);

  static std::string ConvertNewLineCharacters(const std::string& a_text);
  static std::string FormatTime(float a_seconds, bool a_nice);
  static std::string ShortenTimeString(const std::string& a_text);
};

}  // namespace qorv
