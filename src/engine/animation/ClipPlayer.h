// Plays one clip at a time on its object, by name and without a graph.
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

  // From its start, in place of what plays. False when there is none of that name.
  bool Play(std::string_view a_name);
  void Stop() { m_playing = nullptr; }
  const Ref<Clip>& Playing() const { return m_playing; }  // none once it is through

  void OnEnabled() override;
  void OnDisabled() override;

  static void RunAll();  // the frame's step

 private:
  void Run(float a_seconds);

  Ref<Clip> m_playing;
  Ref<ClipPose> m_pose;
  float m_time = 0;
  int m_place = -1;
};

}  // namespace qorv
