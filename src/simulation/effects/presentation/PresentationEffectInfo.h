// The authored description of what the player sees or hears of an effect: a visual object, a projectile, a chain of
// beams, a camera shake, or a sound. Descriptions are grouped in collections (DelayedEffectManager). EffectViewPort
// creates the effects. Each type only uses the parts that it needs.
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "foundation/math/Vectors.h"
#include "simulation/effects/CombatEffectInfo.h"

namespace qorv {

class CombatEffect;
class GameEventParticipant;
class ICombatPreloader;
class IPreloadedAssetOwner;

class PresentationEffectInfo : public CombatEffectInfo {
  QORV_TYPE(PresentationEffectInfo, CombatEffectInfo)
 public:
  enum class EffectType : int32_t {
    Invalid,
    Camera,
    Sound,
    AnimationTrigger,
    Point,
    ImpactPoint,
    Line,
    Projectile,
    DirectionalImpact,
    Chain,
    Web,
  };
  enum class Target : int32_t { Attacker, Victim };
  enum class EffectAlignType : int32_t { None, Target, Trajectory };
  enum class CamAnim : int32_t { None, Shake, Shake_Minor };

  struct AnimationTriggerPresentationEffectInfo {
    QORV_STRUCT(AnimationTriggerPresentationEffectInfo)
    std::string m_trigger;
    Target m_attachTo = Target::Attacker;
  };

  // The main object of the visual types.
  struct PresentationPointEffectInfo {
    QORV_STRUCT(PresentationPointEffectInfo)
    int32_t m_frameDuration = 150;  // ticks; negative: defined by the participant
    Target m_attachTo = Target::Attacker;
    std::string m_attachToNode;
    bool m_parentToNode = false;
    EffectAlignType m_alignType = EffectAlignType::None;
    bool m_destroyOnOwnerDeath = false;
    int32_t m_effectPrefabID = 0;
    Vector3 m_visualOffset;

    float DurationInSeconds() const { return static_cast<float>(m_frameDuration) / 30.0f; }
    bool AlignToTarget() const { return m_alignType == EffectAlignType::Target; }
  };

  // The objects at the target that is hit and on the ground.
  struct ImpactPointPresentationEffectInfo {
    QORV_STRUCT(ImpactPointPresentationEffectInfo)
    int32_t m_targetImpactPrefabID = 0;
    std::string m_impactAttachToNode;
    int32_t m_impactTimeout = 2;
    int32_t m_impactFrameDuration = 15;
    int32_t m_areaIndicatorPrefabID = 0;
    bool m_scaleToRadius = false;

    bool SpecifiesAttachNode() const { return !m_impactAttachToNode.empty() && m_impactAttachToNode != "ImpactNode"; }
  };

  struct ProjectilePresentationEffectInfo {
    QORV_STRUCT(ProjectilePresentationEffectInfo)
    int32_t m_impactLocationPrefabID = 0;
    float m_lobHeightPercent = 0;
    bool m_handleImpactsImediately = false;
    int32_t m_trailFXPrefabID = 0;
    std::string m_trailAttachNode;
  };

  struct ChainPresentationEffectInfo {
    QORV_STRUCT(ChainPresentationEffectInfo)
    int32_t m_minimumJumpTick = 0;
  };

  struct WebPresentationEffectInfo {
    QORV_STRUCT(WebPresentationEffectInfo)
    bool m_usePositionDataForOrigin = false;
  };

  PresentationEffectInfo() = default;
  PresentationEffectInfo(std::string a_debugName, int32_t a_collectionID, int32_t a_frameStart)
      : CombatEffectInfo(a_frameStart), m_debugName(std::move(a_debugName)), m_collectionID(a_collectionID) {}

  std::string m_debugName;
  int32_t m_collectionID = 0;
  EffectType m_type = EffectType::Invalid;
  CamAnim m_cameraInfo = CamAnim::None;
  bool m_delayCameraAnim = false;
  std::string m_soundInfo;
  AnimationTriggerPresentationEffectInfo m_animTriggerInfo;
  PresentationPointEffectInfo m_pointInfo;
  ImpactPointPresentationEffectInfo m_impactPointInfo;
  ProjectilePresentationEffectInfo m_projectileInfo;
  ChainPresentationEffectInfo m_chainInfo;
  WebPresentationEffectInfo m_webInfo;

  // Returns null if there is no presentation, or if the type displays nothing.
  Ref<CombatEffect> CreateInstance(GameEventParticipant& a_participant);
  void Preload();
  void GatherPreloadStats(ICombatPreloader& a_preloader, IPreloadedAssetOwner* a_owner, int32_t a_useCount) const;
  // Returns the template ids of the scene objects that this type uses. Unset ids are 0.
  std::vector<int32_t> TemplateIDs() const;
};

QORV_ENUM(PresentationEffectInfo::EffectType)
QORV_ENUM(PresentationEffectInfo::Target)
QORV_ENUM(PresentationEffectInfo::EffectAlignType)
QORV_ENUM(PresentationEffectInfo::CamAnim)

}  // namespace qorv
