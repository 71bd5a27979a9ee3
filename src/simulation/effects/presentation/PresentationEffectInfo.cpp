/*
 * Describes the authored presentation data to the type system and reports which scene objects an
 * effect needs. Creating and preloading an effect is passed on to EffectViewPort, so the
 * simulation code here builds nothing visual itself. For the preloader, GatherPreloadStats takes
 * the ids that TemplateIDs selects by m_type and reports them one by one.
 */
#include "simulation/effects/presentation/PresentationEffectInfo.h"

#include <algorithm>

#include "foundation/types/Describe.h"
#include "simulation/effects/CombatEffect.h"
#include "simulation/effects/presentation/ICombatPreloader.h"
#include "simulation/ports/EffectViewPort.h"

namespace qorv {

// The fields are listed by hand, here and in the nested structs below, so a field added to the
// header also needs an entry in the matching list.
QORV_DESCRIBE(PresentationEffectInfo) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_debugName, m_collectionID, m_type, m_cameraInfo, m_delayCameraAnim, m_soundInfo, m_animTriggerInfo,
              m_pointInfo, m_impactPointInfo, m_projectileInfo, m_chainInfo, m_webInfo);
}
QORV_DESCRIBE_STRUCT(PresentationEffectInfo::AnimationTriggerPresentationEffectInfo) {
  QORV_FIELDS(m_trigger, m_attachTo);
}
QORV_DESCRIBE_STRUCT(PresentationEffectInfo::PresentationPointEffectInfo) {
  QORV_FIELDS(m_frameDuration, m_attachTo, m_attachToNode, m_parentToNode, m_alignType, m_destroyOnOwnerDeath,
              m_effectPrefabID, m_visualOffset);
}
QORV_DESCRIBE_STRUCT(PresentationEffectInfo::ImpactPointPresentationEffectInfo) {
  QORV_FIELDS(m_targetImpactPrefabID, m_impactAttachToNode, m_impactTimeout, m_impactFrameDuration,
              m_areaIndicatorPrefabID, m_scaleToRadius);
}
QORV_DESCRIBE_STRUCT(PresentationEffectInfo::ProjectilePresentationEffectInfo) {
  QORV_FIELDS(m_impactLocationPrefabID, m_lobHeightPercent, m_handleImpactsImediately, m_trailFXPrefabID,
              m_trailAttachNode);
}
QORV_DESCRIBE_STRUCT(PresentationEffectInfo::ChainPresentationEffectInfo) {
  QORV_FIELDS(m_minimumJumpTick);
}
QORV_DESCRIBE_STRUCT(PresentationEffectInfo::WebPresentationEffectInfo) {
  QORV_FIELDS(m_usePositionDataForOrigin);
}
// The enumerators are repeated by name, so a new effect type has to be added here, in the header
// and in the switch of TemplateIDs.
QORV_DESCRIBE_ENUM(PresentationEffectInfo::EffectType) {
  type.In<PresentationEffectInfo>();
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

Ref<CombatEffect> PresentationEffectInfo::CreateInstance(GameEventParticipant& a_participant) {
  return EffectViewPort::Get().CreateInstance(*this, a_participant);
}
void PresentationEffectInfo::Preload() {
  EffectViewPort::Get().Preload(*this);
}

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
      // These six types share the main object, the object at the target and the area indicator, in
      // this order. Unset ids stay in the list: a Chain with only the main prefab 7 returns 7, 0,
      // 0, so callers must expect zeros.
      ids = {m_pointInfo.m_effectPrefabID, m_impactPointInfo.m_targetImpactPrefabID,
             m_impactPointInfo.m_areaIndicatorPrefabID};
      // A projectile adds the object at the impact location and the trail, which makes five ids in
      // total.
      if (m_type == EffectType::Projectile) {
        ids.push_back(m_projectileInfo.m_impactLocationPrefabID);
        ids.push_back(m_projectileInfo.m_trailFXPrefabID);
      }
      break;
    // These types have no scene objects, so the list stays empty. They are named instead of
    // covered by a default, which lets a compiler with switch warnings point out an enumerator
    // that is not handled.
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
  // A use count of 0 or less is raised to 1, so each id is reported with at least one use; a count
  // of 4 stays 4. An id that appears twice in the list is reported twice.
  for (int32_t id : TemplateIDs()) a_preloader.TrackFX(id, a_owner, std::max(a_useCount, 1));
}

}  // namespace qorv
