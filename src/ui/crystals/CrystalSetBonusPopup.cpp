/*
 * Fills a popup with the icons and bonus texts of one crystal set, and destroys the object it sits
 * on when closed. Both Init() versions only reduce their argument to a set id, and InitCommon()
 * does the rest from that id. Sprites come from CrystalSettings and texts from the set's template,
 * so the icons can change even when no template is found.
 */
#include "ui/crystals/CrystalSetBonusPopup.h"

#include "engine/scene/SceneObject.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "foundation/types/Describe.h"
#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/economy/crystals/CrystalSetManager.h"
#include "simulation/economy/crystals/CrystalSlotAttributes.h"
#include "ui/base/GameSettings.h"
#include "ui/base/UIUtils.h"
#include "ui/crystals/CrystalSettings.h"

namespace qorv {

QORV_DESCRIBE(CrystalSetBonusPopup) {
  QORV_FIELDS(m_twoSetDescriptionText, m_threeSetDescriptionText, m_twoSetImages, m_threeSetImages, m_threeSetParent);
  QORV_METHODS(OnClose);
}

void CrystalSetBonusPopup::Init(CrystalInstance* a_crystal) {
  InitCommon(a_crystal->AttributeData->SetIndex);
}
void CrystalSetBonusPopup::Init(CrystalSlotSetIDData* a_crystalSlotSetData) {
  InitCommon(a_crystalSlotSetData->m_setID);
}

void CrystalSetBonusPopup::InitCommon(int32_t a_setID) {
  const CrystalSettings& settings = GameSettings::Crystals();
  const Ref<Sprite> active = settings.GetIconForCrystalSetActive(a_setID);
  const Ref<Sprite> plain = settings.GetIconForCrystalSet(a_setID, false);
  // The first two images get the active sprite and later ones the plain sprite, so three images
  // show active, active, plain. Empty entries are skipped but still count for the position.
  for (size_t i = 0; i < m_twoSetImages.size(); ++i) {
    if (m_twoSetImages[i]) m_twoSetImages[i]->SetSprite(i < 2 ? active : plain);
  }
  for (const Ref<Picture>& image : m_threeSetImages) {
    if (image) image->SetSprite(active);
  }

  const CrystalSetTemplate* set = CrystalSetManager::Find(a_setID);
  // The sprites are already set here. An unknown set id leaves both texts and m_threeSetParent as
  // they were.
  if (!set) return;
  const std::vector<int32_t> pieces = set->GetSetPieceRequirements();
  const bool hasSecond = pieces.size() >= 2;
  if (!pieces.empty() && m_twoSetDescriptionText) m_twoSetDescriptionText->SetText(set->GetDisplayText(pieces[0]));
  // With a single piece requirement the second text is emptied and its parent hidden, so nothing
  // from an earlier set stays visible.
  if (m_threeSetDescriptionText) m_threeSetDescriptionText->SetText(hasSecond ? set->GetDisplayText(pieces[1]) : "");
  UIUtils::SetActive(m_threeSetParent, hasSecond);
}

void CrystalSetBonusPopup::OnClose() {
  Destroy(&Owner());
}

}  // namespace qorv
