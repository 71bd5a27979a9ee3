// Displays a gain as icons that burst out and fly to the place where they are counted. Created by
// WorldRegionTownNameHUDUI and TownHUDUI. It destroys itself at the end, or when a loading screen opens.
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/view/Sprite.h"
#include "foundation/events/Event.h"
#include "foundation/types/Enums.h"
#include "ui/hud/ResourceShowerSettings.h"

namespace qorv {

class Picture;
class ResourceBarPanel;

class ResourceShower : public Component {
  QORV_TYPE(ResourceShower, Component)
 public:
  static constexpr int32_t NUM_FRAMES_PER_SEC = 60;  // for the values of ResourceShowerSettings
  // True when tokens start to fly to the arsenal button, false when they have arrived.
  static Event<bool> OnShowShowerTokens;

  // For a resource, for town experience (a_isTownXP), or for tokens (a_tokenRarity is not NONE). Without a_target, the
  // icons fly to overrideResBar or, if that is null, to the bar of the resource.
  virtual void Init(Enums::RTYPE a_resourceType, int32_t a_amount, int32_t a_finalAmount,
                    ResourceShowerSettings* a_showerSettings, ResourceBarPanel* overrideResBar, bool a_isTownXP,
                    Enums::RARITY a_tokenRarity, std::function<void()> a_onComplete);
  virtual void Init(SceneObject* a_target, Enums::RTYPE a_resourceType, int32_t a_amount, int32_t a_finalAmount,
                    ResourceShowerSettings* a_showerSettings, ResourceBarPanel* overrideResBar, bool a_isTownXP,
                    Enums::RARITY a_tokenRarity, std::function<void()> a_onComplete);
  // For anything else: copies of an object, or the icon of the shower with a different sprite.
  virtual void Init(SceneObject* a_target, SceneObject* a_gameObject, int32_t a_amount,
                    ResourceShowerSettings* a_showerSettings, std::function<void()> a_onComplete,
                    std::function<void()> a_onParticleComplete, std::function<void()> a_onFinalParticleComplete);
  virtual void Init(SceneObject* a_target, const Ref<Sprite>& a_sprite, int32_t a_amount,
                    ResourceShowerSettings* a_showerSettings, std::function<void()> a_onComplete,
                    std::function<void()> a_onParticleComplete, std::function<void()> a_onFinalParticleComplete);
  virtual void Init(SceneObject* a_target, int32_t a_spriteTID, int32_t a_amount,
                    ResourceShowerSettings* a_showerSettings, std::function<void()> a_onComplete,
                    std::function<void()> a_onParticleComplete, std::function<void()> a_onFinalParticleComplete);
  virtual void Init(SceneObject* a_target, int32_t a_amount, ResourceShowerSettings* a_showerSettings,
                    const Ref<Sprite>& a_overrideSprite, std::function<void()> a_onComplete,
                    std::function<void()> a_onParticleComplete, std::function<void()> a_onFinalParticleComplete);

  // Icons that are already visible continue to fly, but no icon is counted any more.
  void Clear();
  Enums::RTYPE ResourceType() const { return m_resourceType; }

  bool cancelled = false;

  void OnCreated() override;
  void OnDestroyed() override;

 private:
  enum class Kind { Resource, Experience, Tokens };
  struct Gain {
    Kind kind = Kind::Resource;
    int32_t amount = 0;
    int32_t perIcon = 0;
    Ref<ResourceBarPanel> overrideBar;
  };

  void SetIcons(int32_t a_amount, const ResourceShowerSettings& a_settings);
  SceneObject& Icon(int32_t a_index);
  void Fly(int32_t a_index, SceneObject& a_target, const ResourceShowerSettings& a_settings,
           const std::function<void()>& a_onArrived);
  struct HeldBar {
    Ref<ResourceBarPanel> bar;
    std::shared_ptr<void> hold;
    int32_t sum = 0;  // including this gain
  };

  void HoldBars(const Gain& a_gain, int32_t a_finalAmount, const ResourceShowerSettings* a_settings);
  void HoldBar(ResourceBarPanel* a_bar, int32_t a_before, int32_t a_amount);
  void ReleaseBars();
  void OnIconArrived(const Gain& a_gain, int32_t a_index);
  void Count(const Gain& a_gain);
  void Complete(const Gain& a_gain);
  void Finish();

  Enums::RTYPE m_resourceType = Enums::RTYPE::NONE;
  int32_t m_partsLeft = 0;
  std::vector<HeldBar> m_heldBars;
  std::function<void()> m_onLastIcon;  // called before m_onComplete, also if the icons are removed earlier
  std::function<void()> m_onComplete;
  bool m_showeringTokensToArsenal = false;
};

// A shower whose icons have the colour of the rarity.
class TokenShower final : public ResourceShower {
  QORV_TYPE(TokenShower, ResourceShower)
 public:
  using ResourceShower::Init;
  void Init(SceneObject* a_target, Enums::RTYPE a_resourceType, int32_t a_amount, int32_t a_finalAmount,
            ResourceShowerSettings* a_showerSettings, ResourceBarPanel* overrideResBar, bool a_isTownXP,
            Enums::RARITY a_tokenRarity, std::function<void()> a_onComplete) override;
  void SetRarity(Enums::RARITY a_rarity);

 private:
  // Set by the .tree file.
  Ref<Sprite> m_rare;
  Ref<Sprite> m_epic;
  Ref<Sprite> m_legendary;
  std::vector<Ref<Picture>> m_icons;
};

}  // namespace qorv
