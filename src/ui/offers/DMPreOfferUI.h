// Announces a booster (a unit, a tower, crystals or a surprise) before its offer appears. Opened by ArsenalUI and
// OpenMeteorUI if DMOfferManager has an offer with a booster that the player has not seen yet.
#pragma once

#include <functional>
#include <vector>

#include "client/input/IQorvUIFocus.h"
#include "engine/scene/Component.h"
#include "foundation/events/Event.h"

namespace qorv {

class Animator;
class Button;
class DMBoosterTemplate;
class DMOfferSettings;
class DMPreOfferTagUI;
class LocalizedText;
class Picture;
class SceneObject;
class TokenView;
class Visual;

class DMPreOfferUI final : public Component, public IQorvUIFocus {
  QORV_TYPE(DMPreOfferUI, Component)
 public:
  static Event<> OnClosed;  // raised when any instance closes

  DMPreOfferUI();
  ~DMPreOfferUI() override;

  void Init(DMBoosterTemplate& a_booster, std::function<void()> a_onClosed);
  void CloseUI(bool a_force) override;

  // Called by name from the animation.
  void Animator_CanInteract();

  void OnEnabled() override;
  void OnDisabled() override;
  void OnDestroyed() override;

 private:
  void HideHUD();
  void ShowRarity();
  void ShowModel();
  void ShowTags();
  void ShowEffects();

  // Set by the .tree file.
  Ref<Animator> m_animator;
  Ref<LocalizedText> m_titleText;
  Ref<Picture> m_background;
  Ref<Picture> m_tokenGlowImage;
  Ref<Picture> m_portraitImage;
  Ref<Picture> m_tokensImage;
  Ref<TokenView> m_tokenView;
  Ref<Picture> m_unitsToken;
  Ref<Visual> m_renderImage;
  Ref<Picture> m_titleBG;
  Ref<Button> m_closeButton;
  std::vector<Ref<SceneObject>> m_rarityDescriptions;  // the last one is for the highest rarity
  std::vector<Ref<DMPreOfferTagUI>> m_tags;
  Ref<SceneObject> m_fxParent;
  Ref<SceneObject> m_revealFXParent;
  Ref<SceneObject> m_burstFXParent;

  Ref<DMBoosterTemplate> m_data;
  Ref<DMOfferSettings> m_dmSettings;
  std::function<void()> m_onClosed;
};

}  // namespace qorv
