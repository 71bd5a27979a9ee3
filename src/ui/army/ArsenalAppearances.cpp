// Part of ArsenalUI: choosing the appearance of a building. The library then lists the available appearances instead of
// units or towers. The chosen one is applied when the arsenal closes.
#include "assets/AssetCacher.h"
#include "client/buildings/BuildingRenderBehavior.h"
#include "client/town/BuildingChangedEffect.h"
#include "engine/view/Sprite.h"
#include "localisation/LocalizedText.h"
#include "simulation/town/buildings/BuildingAppearanceTemplate.h"
#include "simulation/town/buildings/BuildingData.h"
#include "simulation/town/buildings/BuildingDataSwappable.h"
#include "ui/army/ArsenalSelectedUnitEntry.h"
#include "ui/army/ArsenalTokenDragger.h"
#include "ui/army/ArsenalTokenEntry.h"
#include "ui/army/ArsenalUI.h"
#include "ui/base/UIUtils.h"

namespace qorv {

// Fills the library with one card for each alternative appearance of m_building, which has to be
// set.
void ArsenalUI::ShowAppearances() {
  for (const Ref<BuildingAppearanceTemplate>& look : m_building->Data->GetAlternativeBuildings(true, false)) {
    const Ref<ArsenalTokenEntry> entry = GetArsenalTokenEntry();
    if (!entry) continue;
    entry->SetArsenalUI(this);
    entry->SetShowName(true);
    entry->LoadBuildingAppearanceTemplate(look.Get());
    if (entry->UnitDragger()) entry->UnitDragger()->SetOverlayTransform(m_DraggingUnitOverlayTransform.Get());
    m_tokenEntries.push_back(entry);
  }
  for (const Ref<ArsenalTokenEntry>& unused : m_unusedUnitViews) UIUtils::SetActive(unused, false);
  UIUtils::SetActive(m_TroopsFoundText, false);
  // Counts the cards and not the appearances, because an appearance is skipped if no entry could
  // be obtained for it.
  m_cardCount = static_cast<int>(m_tokenEntries.size());
  FitLibrary();
  m_unitLoadComplete = true;
}

bool ArsenalUI::ChooseAppearance(const ArsenalTokenEntry& a_card, ArsenalSelectedUnitEntry& a_seat) {
  // Only remembers the choice and displays it in the slot. Choosing again replaces it, and the
  // building stays as it is until ApplyAppearance.
  m_chosenAppearance = a_card.GetAppearanceTemplate();
  a_seat.LoadData(m_chosenAppearance.Get());
  a_seat.Slam();
  return true;
}

void ArsenalUI::ApplyAppearance() {
  // Taking the choice out of the member makes a second call do nothing. Choosing the appearance
  // that the building already has ends below without an effect.
  const Ref<BuildingAppearanceTemplate> chosen = std::exchange(m_chosenAppearance, nullptr);
  if (!m_building || !chosen || chosen == m_building->Shown().AppearanceTemplate()) return;
  BuildingRenderBehavior* view = BuildingRenderBehavior::Of(m_building->Shown());
  // Attached to the parent of the arsenal's owner, so that the effect is not destroyed together
  // with the arsenal.
  auto* effect = view && Owner().Parent() ? AssetCacher::Get().InstantiateComponent<BuildingChangedEffect>(
                                                m_buildingChangedEffectTID, Owner().Parent())
                                          : nullptr;
  // The effect gets the portrait and position of the first slot, so there has to be at least one.
  const ArsenalSelectedUnitEntry& seat = *m_unitManagementSlots.front();
  if (effect) effect->Init(*view, chosen, seat.GetPortrait(), seat.Owner().Position());
}

}  // namespace qorv
