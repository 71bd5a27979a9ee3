// Shows trees outside of the game: a screen on its own canvas, or models next to each other.
#pragma once

#include <string>
#include <vector>

#include "engine/scene/SceneObject.h"

namespace qorv {

class Camera;

class TreePreview {
 public:
  // `a_turn` is the camera's angle around the models in degrees.
  TreePreview(std::vector<std::string> a_trees, float a_turn) : m_trees(std::move(a_trees)), m_turn(a_turn) {}

  // Returns false if a tree cannot be loaded; the log contains the reason.
  bool Show();
  // Sets or triggers these parameters on all animators.
  void SetParameters(const std::vector<std::string>& a_names) const;

  // Creates the background for screens without a world.
  static Camera* MakeBackground(SceneObject* a_parent);

 private:
  SceneObject& NewCanvas() const;
  void LookAtAll(Camera& a_camera) const;

  std::vector<std::string> m_trees;
  float m_turn;
  Ref<SceneObject> m_top;
};

}  // namespace qorv
