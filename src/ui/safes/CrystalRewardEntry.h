// The card of a crystal that the player has won. The first tap turns it face up, later taps show the crystal's details.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/scene/Component.h"
#include "foundation/events/Event.h"
#include "foundation/types/Enums.h"

namespace qorv {

class Animator;
class CrystalAttributeData;
class CrystalInspectionStatEntry;
class CrystalInstance;
class Label;
class Picture;
class RarityCollection;
class Sprite;
class Visual;

class CrystalRewardEntry final : public Component {
  QORV_TYPE(CrystalRewardEntry, Component)
 public:
  enum class DisplayState : int32_t { HIDDEN, REVEALED, REVEALED_IDLE };

  CrystalRewardEntry();
  ~CrystalRewardEntry() override;

  Event<CrystalRewardEntry*> del_ShowArtifactDetails;
  Event<> del_ArtifactRevealed;
  Event<CrystalRewardEntry*> del_CrystalViewClicked;

  void UpdateView(CrystalAttributeData* a_data, bool a_animateUpdate);
  void UpdateView(Ref<qorv::CrystalInstance> a_instance, int32_t a_emptySlotNum);
  void TintRarityGraphics(Enums::RARITY a_rarity);
  void SetUnitFaction(Ref<Sprite> a_sprite);
  void OnTap();
  void OnShowDetails();
  void EmitFactionTooltip();

  DisplayState State() const { return m_displayState; }
  qorv::CrystalInstance* CrystalInstance() const;
  const std::vector<int32_t>& RevealFX() const { return m_revealFX; }  // template ids by rarity
  bool IsEquippable() const { return m_isEquippable; }

  void OnFrame() override;
  void OnDestroyed() override;

 private:
  Routine IgnoreTapsCR();

  // Set by the .tree file.
  Ref<Label> m_titleText;
  Ref<Picture> m_crystalImage;
  Ref<Picture> m_setImage;
  Ref<Picture> m_rarityBG;
  std::vector<Ref<Visual>> m_RarityTintItems;
  Ref<RarityCollection> m_rarityCollection;
  Ref<Picture> m_factionIcon;
  Ref<Picture> m_unitFactionIcon;
  Ref<Picture> m_primaryEffectIcon;
  int32_t m_crystalStatEntry = 0;
  Ref<SceneObject> m_crystalStatParent;
  Ref<Animator> m_displayStateAnimator;
  std::vector<int32_t> m_revealFX;
  Ref<SceneObject> m_revealFxParent;
  bool m_isEquippable = true;

  DisplayState m_displayState = DisplayState::HIDDEN;
  Ref<qorv::CrystalInstance> m_crystalInstance;
  Ref<CrystalInspectionStatEntry> m_primaryStatEntry;
  bool m_allowClearDetails = false;  // the next touch ends the reveal animation
  bool m_touchReleaseDetected = false;
};
QORV_ENUM(CrystalRewardEntry::DisplayState)

}  // namespace qorv
