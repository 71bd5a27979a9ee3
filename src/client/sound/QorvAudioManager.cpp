/*
 * Reads the camera distance in each frame and, only if it has changed, writes one interpolated
 * frequency to three numbers of the mixer.
 */
#include "client/sound/QorvAudioManager.h"

#include "client/camera/QorvSimCamera.h"
#include "engine/sound/SoundMixer.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(QorvAudioManager) {
  QORV_FIELDS(m_minCenterFreq, m_maxCenterFreq);
}

void QorvAudioManager::OnFrame() {
  const QorvSimCamera* camera = QorvSimCamera::Instance();
  if (!camera || !camera->TownSettings() || camera->Distance() == m_currentDistance) return;
  m_currentDistance = camera->Distance();
  const float share = camera->TownSettings()->DistanceShare(m_currentDistance);
  // With the default limits 10 and 1000, a share of 0.5 gives 10 + 0.5 * 990 = 505 hertz.
  const float hertz = m_minCenterFreq + share * (m_maxCenterFreq - m_minCenterFreq);
  for (const char* number : {"BigWeaponHighPass", "TowersAffectedHighPass", "UnitsAffectedHighPass"}) {
    SoundMixer::SetNumber(number, hertz);
  }
}

}  // namespace qorv
