#include "client/effects/EffectViews.h"

#include "assets/AssetCacher.h"
#include "client/combat/CombatFloatTextHelper.h"
#include "client/effects/MomentEffects.h"
#include "client/effects/TravellingEffects.h"

namespace qorv {

Ref<CombatEffect> EffectViews::CreateInstance(PresentationEffectInfo& a_info, GameEventParticipant& a_participant) {
  using enum PresentationEffectInfo::EffectType;
  switch (a_info.m_type) {
    case Camera:
      return New<CameraPresentationEffect>(a_info, a_participant);
    case Sound:
      return New<SoundPresentationEffect>(a_info);
    case AnimationTrigger:
      return New<AnimationTriggerPresentationEffect>(a_info, a_participant);
    case Point:
      return New<PointPresentationEffect>(a_info, a_participant);
    case ImpactPoint:
      return New<ImpactPointPresentationEffect>(a_info, a_participant);
    case Line:
      return New<LinePresentationEffect>(a_info, a_participant);
    case Projectile:
      return New<ProjectilePresentationEffect>(a_info, a_participant);
    case DirectionalImpact:
      return New<ConicalPresentationEffect>(a_info, a_participant);
    case Chain:
      return New<ChainPresentationEffect>(a_info, a_participant);
    case Web:
      return New<WebPresentationEffect>(a_info, a_participant);
    case Invalid:
      break;
  }
  return nullptr;
}

void EffectViews::Preload(PresentationEffectInfo& a_info) {
  std::vector<int32_t> templates = a_info.TemplateIDs();
  std::erase(templates, 0);
  if (!templates.empty()) AssetCacher::Get().CacheAssetsAsync(std::move(templates));
}

Ref<PositionProvider> EffectViews::NewPositionProvider(TargetableInstance& a_instance) {
  return PresentationEffect::NewDefaultProvider(a_instance);
}
Ref<FloatTextHelper> EffectViews::NewFloatTextHelper() {
  return New<CombatFloatTextHelper>();
}

}  // namespace qorv
