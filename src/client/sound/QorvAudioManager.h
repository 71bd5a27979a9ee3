// The farther the camera is, the fewer low tones of the battle are heard.
#pragma once

#include "engine/scene/Component.h"

namespace qorv {

class QorvAudioManager final : public Component {
  QORV_TYPE(QorvAudioManager, Component)
 public:
  void OnFrame() override;

 private:
  // Set in the content. Hertz, when the camera is nearest and farthest.
  float m_minCenterFreq = 10;
  float m_maxCenterFreq = 1000;

  float m_currentDistance = 0;
};

}  // namespace qorv
