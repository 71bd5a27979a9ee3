// Plays one of its clips at a time on its object, by name. Unlike Animator it needs no graph.
#pragma once

#include <string_view>
#include <vector>

#include "engine/animation/Clip.h"
#include "engine/scene/Component.h"

namespace qorv {

class ClipPose;

class ClipPlayer final : public Component {
  QORV_TYPE(ClipPlayer, Component)
 public:
  std::vector<Ref<Clip>> clips;

  // Starts the clip from its beginning and replaces the current one. Returns false if there is no clip of that name or
  // the object is hidden.
  bool Play(std::string_view a_name);
  void Stop() { m_playing = nullptr; }
  const Ref<Clip>& Playing() const { return m_playing; }  // null after the clip has ended

  void OnEnabled() override;
  void OnDisabled() override;

  static void RunAll();  // called by FrameLoop once per frame

 private:
  void Run(float a_seconds);

  Ref<Clip> m_playing;
  Ref<ClipPose> m_pose;
  float m_time = 0;
  int m_place = -1;
};

}  // namespace qorv
