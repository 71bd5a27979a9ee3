#include "ui/hud/ResourceShower.h"

#include "client/NotBuilt.h"
#include "engine/screen/Picture.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(ResourceShower) {}

Event<bool> ResourceShower::OnShowShowerTokens;

void ResourceShower::Init(Enums::RTYPE /*a_resourceType*/, int32_t /*a_amount*/, int32_t /*a_finalAmount*/,
                          ResourceShowerSettings* /*a_showerSettings*/, ResourceBarPanel* /*overrideResBar*/,
                          bool /*a_isTownXP*/, Enums::RARITY /*a_tokenRarity*/,
                          std::function<void()> /*a_onComplete*/) {
  NotBuilt("ResourceShower::Init");
}
void ResourceShower::Init(SceneObject* /*a_target*/, Enums::RTYPE /*a_resourceType*/, int32_t /*a_amount*/,
                          int32_t /*a_finalAmount*/, ResourceShowerSettings* /*a_showerSettings*/,
                          ResourceBarPanel* /*overrideResBar*/, bool /*a_isTownXP*/, Enums::RARITY /*a_tokenRarity*/,
                          std::function<void()> /*a_onComplete*/) {
  NotBuilt("ResourceShower::Init");
}
void ResourceShower::Init(SceneObject* /*a_target*/, SceneObject* /*a_gameObject*/, int32_t /*a_amount*/,
                          ResourceShowerSettings* /*a_showerSettings*/, std::function<void()> /*a_onComplete*/,
                          std::function<void()> /*a_onParticleComplete*/,
                          std::function<void()> /*a_onFinalParticleComplete*/) {
  NotBuilt("ResourceShower::Init");
}
void ResourceShower::Init(SceneObject* /*a_target*/, const Ref<Sprite>& /*a_sprite*/, int32_t /*a_amount*/,
                          ResourceShowerSettings* /*a_showerSettings*/, std::function<void()> /*a_onComplete*/,
                          std::function<void()> /*a_onParticleComplete*/,
                          std::function<void()> /*a_onFinalParticleComplete*/) {
  NotBuilt("ResourceShower::Init");
}
void ResourceShower::Init(SceneObject* /*a_target*/, int32_t /*a_spriteTID*/, int32_t /*a_amount*/,
                          ResourceShowerSettings* /*a_showerSettings*/, std::function<void()> /*a_onComplete*/,
                          std::function<void()> /*a_onParticleComplete*/,
                          std::function<void()> /*a_onFinalParticleComplete*/) {
  NotBuilt("ResourceShower::Init");
}
void ResourceShower::Init(SceneObject* /*a_target*/, int32_t /*a_amount*/, ResourceShowerSettings* /*a_showerSettings*/,
                          const Ref<Sprite>& /*a_overrideSprite*/, std::function<void()> /*a_onComplete*/,
                          std::function<void()> /*a_onParticleComplete*/,
                          std::function<void()> /*a_onFinalParticleComplete*/) {
  NotBuilt("ResourceShower::Init");
}
void ResourceShower::Clear() {
  NotBuilt("ResourceShower::Clear");
}

QORV_DESCRIBE(TokenShower) {
  type.Add("m_rare", &Self::m_rare);
  type.Add("m_epic", &Self::m_epic);
  type.Add("m_legendary", &Self::m_legendary);
  type.Add("m_icons", &Self::m_icons);
}

void TokenShower::Init(SceneObject* /*a_target*/, Enums::RTYPE /*a_resourceType*/, int32_t /*a_amount*/,
                       int32_t /*a_finalAmount*/, ResourceShowerSettings* /*a_showerSettings*/,
                       ResourceBarPanel* /*overrideResBar*/, bool /*a_isTownXP*/, Enums::RARITY /*a_tokenRarity*/,
                       std::function<void()> /*a_onComplete*/) {
  NotBuilt("TokenShower::Init");
}
void TokenShower::SetRarity(Enums::RARITY /*a_rarity*/) {
  NotBuilt("TokenShower::SetRarity");
}

}  // namespace qorv
