#include "client/world/MeteorStrike.h"

#include "client/camera/QorvSimCamera.h"
#include "engine/routines/Routine.h"
#include "engine/view/Particles.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(MeteorStrike) {
  QORV_FIELDS(m_meteor);
}

Event<MeteorStrike*, int32_t, int32_t> MeteorStrike::OnImpact;

MeteorStrike::MeteorStrike() = default;
MeteorStrike::~MeteorStrike() = default;

void MeteorStrike::Init(int32_t a_regionID, int32_t a_poiID) {
  m_regionID = a_regionID;
  m_poiID = a_poiID;
}

void MeteorStrike::OnEnabled() {
  Start(FallCR());
}

Routine MeteorStrike::FallCR() {
  co_await Seconds(m_meteor ? m_meteor->duration : 0);
  m_impact = true;
  if (QorvSimCamera* camera = QorvSimCamera::Instance()) camera->PlayAnim(CamAnim::Shake);
  OnImpact.Raise(this, m_regionID, m_poiID);
}

}  // namespace qorv
