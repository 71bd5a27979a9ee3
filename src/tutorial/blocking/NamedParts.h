// The parts of screens that a step lists by the names of their objects: of each the first of a kind on or below it.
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

// Empty names are passed over.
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
