// Adjusts the high-pass filters of battle sounds to the distance of the camera: the farther away, the fewer low
// frequencies.
#pragma once

#include "engine/scene/Component.h"

namespace qorv {

class QorvAudioManager final : public Component {
  QORV_TYPE(QorvAudioManager, Component)
 public:
  void OnFrame() override;

 private:
  // Set by the .tree file. Frequencies in hertz at the minimum and maximum camera distance.
  float m_minCenterFreq = 10;
  float m_maxCenterFreq = 1000;

  float m_currentDistance = 0;
};

}  // namespace qorv
