/*
 * Makes authored presentation effects known to the type system and passes them to the display side
 * through EffectViewPort. The simulation creates no visuals here: creation and preloading both go
 * to the installed port and have no result without one. Preload statistics take a separate path,
 * in which m_type decides which prefab IDs count and a preloader receives them one by one. The
 * effect's type therefore decides which of the nested info structs matter, although each instance
 * carries them all.
 */
#include "simulation/effects/PresentationEffectInfo.h"

#include <algorithm>

#include "foundation/types/Describe.h"
#include "simulation/effects/CombatEffect.h"
#include "simulation/effects/ICombatPreloader.h"
#include "simulation/ports/EffectViewPort.h"

namespace qorv {

// Each string is bound to a member pointer but is separate text, so renaming a field in C++ leaves
// its registered name as it was. A new field stays unknown to the type system until it is added
// here.
QORV_DESCRIBE(PresentationEffectInfo) {
  type.Namespace("QorvSim.Common");
  type.Add("m_debugName", &Self::m_debugName);
  type.Add("m_collectionID", &Self::m_collectionID);
  type.Add("m_type", &Self::m_type);
  type.Add("m_cameraInfo", &Self::m_cameraInfo);
  type.Add("m_delayCameraAnim", &Self::m_delayCameraAnim);
  type.Add("m_soundInfo", &Self::m_soundInfo);
  type.Add("m_animTriggerInfo", &Self::m_animTriggerInfo);
  type.Add("m_pointInfo", &Self::m_pointInfo);
  type.Add("m_impactPointInfo", &Self::m_impactPointInfo);
  type.Add("m_projectileInfo", &Self::m_projectileInfo);
  type.Add("m_chainInfo", &Self::m_chainInfo);
  type.Add("m_webInfo", &Self::m_webInfo);
}
QORV_DESCRIBE_STRUCT(PresentationEffectInfo::AnimationTriggerPresentationEffectInfo) {
  type.Add("m_trigger", &Self::m_trigger);
  type.Add("m_attachTo", &Self::m_attachTo);
}
QORV_DESCRIBE_STRUCT(PresentationEffectInfo::PresentationPointEffectInfo) {
  type.Add("m_frameDuration", &Self::m_frameDuration);
  type.Add("m_attachTo", &Self::m_attachTo);
  type.Add("m_attachToNode", &Self::m_attachToNode);
  type.Add("m_parentToNode", &Self::m_parentToNode);
  type.Add("m_alignType", &Self::m_alignType);
  type.Add("m_destroyOnOwnerDeath", &Self::m_destroyOnOwnerDeath);
  type.Add("m_effectPrefabID", &Self::m_effectPrefabID);
  type.Add("m_visualOffset", &Self::m_visualOffset);
}
QORV_DESCRIBE_STRUCT(PresentationEffectInfo::ImpactPointPresentationEffectInfo) {
  type.Add("m_targetImpactPrefabID", &Self::m_targetImpactPrefabID);
  type.Add("m_impactAttachToNode", &Self::m_impactAttachToNode);
  type.Add("m_impactTimeout", &Self::m_impactTimeout);
  type.Add("m_impactFrameDuration", &Self::m_impactFrameDuration);
  type.Add("m_areaIndicatorPrefabID", &Self::m_areaIndicatorPrefabID);
  type.Add("m_scaleToRadius", &Self::m_scaleToRadius);
}
QORV_DESCRIBE_STRUCT(PresentationEffectInfo::ProjectilePresentationEffectInfo) {
  type.Add("m_impactLocationPrefabID", &Self::m_impactLocationPrefabID);
  type.Add("m_lobHeightPercent", &Self::m_lobHeightPercent);
  type.Add("m_handleImpactsImediately", &Self::m_handleImpactsImediately);
  type.Add("m_trailFXPrefabID", &Self::m_trailFXPrefabID);
  type.Add("m_trailAttachNode", &Self::m_trailAttachNode);
}
QORV_DESCRIBE_STRUCT(PresentationEffectInfo::ChainPresentationEffectInfo) {
  type.Add("m_minimumJumpTick", &Self::m_minimumJumpTick);
}
QORV_DESCRIBE_STRUCT(PresentationEffectInfo::WebPresentationEffectInfo) {
  type.Add("m_usePositionDataForOrigin", &Self::m_usePositionDataForOrigin);
}
QORV_DESCRIBE_ENUM(PresentationEffectInfo::EffectType) {
  type.In<PresentationEffectInfo>();
  // The members are listed by hand. A new effect type must be added here and also to the switch in
  // TemplateIDs.
  QORV_MEMBERS(PresentationEffectInfo::EffectType, Invalid, Camera, Sound, AnimationTrigger, Point, ImpactPoint, Line,
               Projectile, DirectionalImpact, Chain, Web);
}
QORV_DESCRIBE_ENUM(PresentationEffectInfo::Target) {
  type.In<PresentationEffectInfo>();
  QORV_MEMBERS(PresentationEffectInfo::Target, Attacker, Victim);
}
QORV_DESCRIBE_ENUM(PresentationEffectInfo::EffectAlignType) {
  type.In<PresentationEffectInfo>();
  QORV_MEMBERS(PresentationEffectInfo::EffectAlignType, None, Target, Trajectory);
}
QORV_DESCRIBE_ENUM(PresentationEffectInfo::CamAnim) {
  type.In<PresentationEffectInfo>();
  QORV_MEMBERS(PresentationEffectInfo::CamAnim, None, Shake, Shake_Minor);
}

// Returns null when no port is installed, as when the simulation runs without a display, so
// callers must be ready for a missing effect.
Ref<CombatEffect> PresentationEffectInfo::CreateInstance(GameEventParticipant& a_participant) {
  EffectViewPort* port = EffectViewPort::Installed();
  return port ? port->CreateInstance(*this, a_participant) : nullptr;
}
void PresentationEffectInfo::Preload() {
  if (EffectViewPort* port = EffectViewPort::Installed()) port->Preload(*this);
}

// Collects the prefabs that this type of effect can show. A Point yields one ID, a Line three, a
// Projectile five and a Camera none. IDs are neither checked nor freed of duplicates, so a prefab
// used both as effect and as impact appears twice.
std::vector<int32_t> PresentationEffectInfo::TemplateIDs() const {
  std::vector<int32_t> ids;
  switch (m_type) {
    case EffectType::Point:
      ids = {m_pointInfo.m_effectPrefabID};
      break;
    case EffectType::ImpactPoint:
    case EffectType::Line:
    case EffectType::DirectionalImpact:
    case EffectType::Chain:
    case EffectType::Web:
    case EffectType::Projectile:
      // These types also use m_pointInfo for their main prefab, so that struct matters beyond
      // plain Point effects.
      ids = {m_pointInfo.m_effectPrefabID, m_impactPointInfo.m_targetImpactPrefabID,
             m_impactPointInfo.m_areaIndicatorPrefabID};
      if (m_type == EffectType::Projectile) {
        ids.push_back(m_projectileInfo.m_impactLocationPrefabID);
        ids.push_back(m_projectileInfo.m_trailFXPrefabID);
      }
      break;
    // The types without prefabs are listed instead of using a default, which lets compilers warn
    // when a new enum member is not handled.
    case EffectType::Invalid:
    case EffectType::Camera:
    case EffectType::Sound:
    case EffectType::AnimationTrigger:
      break;
  }
  return ids;
}

void PresentationEffectInfo::GatherPreloadStats(ICombatPreloader& a_preloader, IPreloadedAssetOwner* a_owner,
                                                int32_t a_useCount) const {
  // A use count of zero or less is raised to 1, so the prefab is still tracked: 0 becomes 1, while
  // 5 stays 5.
  for (int32_t id : TemplateIDs()) a_preloader.TrackFX(id, a_owner, std::max(a_useCount, 1));
}

}  // namespace qorv
