// Helpers for scene objects: find parts by name, set properties of whole trees, measure and destroy objects. They do
// nothing if the object is null or destroyed.
#pragma once

#include <string>
#include <string_view>

#include "engine/scene/SceneObject.h"

namespace qorv {

class Sprite;

class GameObject_Extension {
 public:
  // Returns the first component on the object or below it whose scene object has exactly that name.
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

  // These functions also find inactive objects.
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

  // The box that contains the object's position and everything visible in its tree.
  static Bounds GetTotalBounds(const Ref<SceneObject>& a_object);

  // Destroys the object in the next frame.
  static void DestroyAfter(const Ref<SceneObject>& a_object);

  // Finds an active object by name, or else by the name with "(Clone)" appended.
  static SceneObject* FindOrFindClone(const std::string& a_name);

  static void AddRequiredClickAudio(const Ref<SceneObject>& a_object);
  static void AddRequiredTriggerAudio(const Ref<SceneObject>& a_object);
  static void AddRequiredStepAudio(const Ref<SceneObject>& a_object);
};

}  // namespace qorv
