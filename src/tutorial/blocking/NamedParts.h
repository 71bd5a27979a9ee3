// Finds the components that a step names: the first component of type T on or below each named object.
#pragma once

#include <string>
#include <vector>

#include "engine/scene/SceneObject.h"
#include "tutorial/TutorialTargets.h"

namespace qorv {

template <class T>
T* FindNamed(const std::string& a_objectName) {
  const SceneObject* object = TutorialTargets::Find(a_objectName);
  return object ? object->GetInChildren<T>() : nullptr;
}

// Skips empty names and objects without such a component.
template <class T>
std::vector<T*> FindAllNamed(const std::vector<std::string>& a_objectNames) {
  std::vector<T*> found;
  for (const std::string& name : a_objectNames) {
    if (T* part = FindNamed<T>(name)) found.push_back(part);
  }
  return found;
}
template <class T>
bool AreAllThere(const std::vector<std::string>& a_objectNames) {
  for (const std::string& name : a_objectNames) {
    if (!name.empty() && !FindNamed<T>(name)) return false;
  }
  return true;
}

}  // namespace qorv
