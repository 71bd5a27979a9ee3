// What screens and views do with scene objects all the time: find parts by name, switch and mark whole trees, measure
// and end them. Nothing happens for an object that is missing or was destroyed.
#pragma once

#include <string>
#include <string_view>

#include "engine/scene/SceneObject.h"

namespace qorv {

class Sprite;

class GameObject_Extension {
 public:
  // The first one on the object itself or below it whose object has exactly that name.
  template <class T>
  static T* GetComponentWithName(const Ref<SceneObject>& a_object, std::string_view a_name, bool a_includeInactive) {
    if (!a_object) return nullptr;
    for (T* component : a_object->GetAllInChildren<T>(a_includeInactive)) {
      if (component->Name() == a_name) return component;
    }
    return nullptr;
  }
  template <class T>
  static T* GetOrAddComponent(const Ref<SceneObject>& a_object) {
    return a_object ? a_object->GetOrAdd<T>() : nullptr;
  }

  // These find inactive ones too.
  template <class T>
  static T* SetBehaviorEnabled(const Ref<SceneObject>& a_object, std::string_view a_name, bool a_enabled) {
    T* component = GetComponentWithName<T>(a_object, a_name, true);
    if (component) component->SetEnabled(a_enabled);
    return component;
  }
  static void SetChildObjectActive(const Ref<SceneObject>& a_object, std::string_view a_name, bool a_active);
  static void SetImage(const Ref<SceneObject>& a_object, std::string_view a_name, Ref<Sprite> a_sprite);
  static void SetLabelText(const Ref<SceneObject>& a_object, std::string_view a_name, std::string a_text);

  static void SetLayerRecursive(const Ref<SceneObject>& a_object, int a_layer);
  static void SetHideFlagsRecursive(const Ref<SceneObject>& a_object, ObjectFlags a_flags);

  // Around the object's own place and all that is seen of its tree.
  static Bounds GetTotalBounds(const Ref<SceneObject>& a_object);

  // In the next frame.
  static void DestroyAfter(const Ref<SceneObject>& a_object);

  // The shown object of that name, or else a copy of one.
  static SceneObject* FindOrFindClone(const std::string& a_name);

  static void AddRequiredClickAudio(const Ref<SceneObject>& a_object);
  static void AddRequiredTriggerAudio(const Ref<SceneObject>& a_object);
  static void AddRequiredStepAudio(const Ref<SceneObject>& a_object);
};

}  // namespace qorv
