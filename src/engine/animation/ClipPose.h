// Applies the pose that a clip has at a given time to a tree of objects. The paths of the clip are resolved once. Paths
// that do not exist in the tree are logged and ignored. Used by Animator and ClipPlayer.
#pragma once

#include <vector>

#include "engine/animation/Clip.h"
#include "engine/content/TreePath.h"
#include "engine/scene/SceneObject.h"

namespace qorv {

// Calls the method on every component of the object that has it. Exceptions are logged and do not stop the other calls.
void CallComponents(SceneObject& a_object, const std::string& a_method, const Value& a_argument);

// A number in a tree of objects: a described field, or a member of one.
class AnimatedNumber {
 public:
  AnimatedNumber(SceneObject& a_root, const std::string& a_path);

  bool Found() const { return m_object != nullptr; }
  bool EnablesComponent() const { return m_kind == Kind::Enabled; }
  // Once the object is destroyed, Get returns 0 and Set does nothing.
  float Get() const;
  void Set(float a_number) const;

 private:
  enum class Kind : uint8_t { At, Turn, Scale, Enabled, Field };
  void* Inside(void* a_object) const;  // address of the number within the value of the first field

  EngineObject* m_object = nullptr;
  Ref<Object> m_life;  // null once the object is destroyed; does not keep it alive
  Kind m_kind = Kind::Field;
  uint8_t m_axis = 0;
  std::vector<const FieldInfo*> m_steps;
};

// Applying a pose may enable or disable objects. Their callbacks may release this pose, so callers must hold a
// reference.
class ClipPose final : public Object {
 public:
  ClipPose(const Clip& a_clip, SceneObject& a_root);

  // Stores the current values as the start of a fade.
  void StoreStart();
  // Blends from the values stored by StoreStart (a_share 0) to the pose of the clip (a_share 1).
  void Apply(float a_time, float a_share = 1) const;

 private:
  struct Number {
    AnimatedNumber place;
    const Curve* curve;
    float before;
  };
  struct Swap {
    TreePath::Field field;
    Ref<Object> life;
    const std::vector<ClipSwap>* list;
  };

  Ref<const Clip> m_clip;  // owns the curves that m_numbers and m_swaps point to
  std::vector<Number> m_numbers;
  std::vector<Swap> m_swaps;
};

}  // namespace qorv
