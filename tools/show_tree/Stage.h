// Trees alone: a screen on a canvas of its own, models beside each other in a world of their own, seen from one side.
#pragma once

#include <string>
#include <vector>

#include "engine/scene/SceneObject.h"

namespace qorv {

class Camera;

class Stage {
 public:
  // a_turn: degrees from which models are seen.
  Stage(std::vector<std::string> a_trees, float a_turn) : m_trees(std::move(a_trees)), m_turn(a_turn) {}

  // False when one of the trees cannot be read; the log says why.
  bool Show();
  // Switches or triggers these parameters of all animators.
  void SetParameters(const std::vector<std::string>& a_names) const;

  // What is behind screens where there is no world.
  static Camera* MakeBackground(SceneObject* a_parent);

 private:
  SceneObject& NewCanvas() const;
  void LookAtAll(Camera& a_camera) const;

  std::vector<std::string> m_trees;
  float m_turn;
  Ref<SceneObject> m_top;
};

}  // namespace qorv
