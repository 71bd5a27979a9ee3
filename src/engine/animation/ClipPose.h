// Puts a tree into the pose that a clip has at some moment. Where its curves lead is found once; paths that lead
// nowhere in this tree are logged and left out. For Animator and ClipPlayer.
#pragma once

#include <vector>

#include "engine/animation/Clip.h"
#include "engine/content/TreePath.h"
#include "engine/scene/SceneObject.h"

namespace qorv {

// Calls the method of every component on the object that has it. Errors are logged and stop nothing else.
void CallComponents(SceneObject& a_object, const std::string& a_method, const Value& a_argument);

// A number somewhere in a tree: a described field or a part of it.
class NumberPlace {
 public:
  NumberPlace(SceneObject& a_root, const std::string& a_path);

  bool Found() const { return m_object != nullptr; }
  // Nothing happens, and 0 is read, once the object is gone.
  float Get() const;
  void Set(float a_number) const;

 private:
  enum class Kind : uint8_t { At, Turn, Scale, Enabled, Field };
  void* Inside(void* a_object) const;  // the number itself, in what the first field holds

  EngineObject* m_object = nullptr;
  Ref<Object> m_life;  // reads as none when the object is gone; does not keep it
  Kind m_kind = Kind::Field;
  uint8_t m_axis = 0;
  std::vector<const FieldInfo*> m_steps;
};

// Switches that it turns run hooks, which may end whoever applies it: hold it meanwhile.
class ClipPose final : public Object {
 public:
  ClipPose(const Clip& a_clip, SceneObject& a_root);

  // From here on Apply can lead over from the present pose.
  void Remember();
  // a_share 1: the clip's pose; below it, that far on the way from the remembered one.
  void Apply(float a_time, float a_share = 1) const;

 private:
  struct Number {
    NumberPlace place;
    const Curve* curve;
    float before;
  };
  struct Swap {
    TreePath::Field field;
    Ref<Object> life;
    const std::vector<ClipSwap>* list;
  };

  Ref<const Clip> m_clip;  // has the curves
  std::vector<Number> m_numbers;
  std::vector<Swap> m_swaps;
};

}  // namespace qorv
