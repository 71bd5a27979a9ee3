// Lets the player choose the unit or tower for which to request tokens from the guild. Those that need no more tokens
// are grey and come last. GuildChatView sends the request.
#pragma once

#include <cstdint>
#include <functional>

#include "foundation/events/Event.h"
#include "ui/base/QorvBaseUI.h"

namespace qorv {

class ArsenalTokenEntry;
class CitizenData;
class DefenseTowerUnitData;
class Label;
class LocalizationText;
class Routine;
class ScrollView;
class TokenActionsUI;
class Visual;

class TokenRequestPickerUI final : public QorvBaseUI {
  QORV_TYPE(TokenRequestPickerUI, QorvBaseUI)
 public:
  TokenRequestPickerUI();
  ~TokenRequestPickerUI() override;

  Event<ArsenalTokenEntry*> OnUnitTokenRequested;
  std::function<void()> del_OnClosed;  // called once, when the screen is destroyed

  void Init();
  void UnitItemSelected(ArsenalTokenEntry* a_entry);
  void ShowUnitActionsPopup(bool a_show);
  void RequestTokensForUnit(ArsenalTokenEntry* a_entry);
  void ShowTitle(bool a_show);  // hidden while UnitDetailsUI covers it
  void RefreshCurrentUnit();
  // Compare by faction, rarity and name.
  static int SortCitizens(const Ref<CitizenData>& a_left, const Ref<CitizenData>& a_right);
  static int SortTowers(const Ref<DefenseTowerUnitData>& a_left, const Ref<DefenseTowerUnitData>& a_right);

  // --- Buttons ---
  void OnUnitActionRequestTokensClicked();
  void OnCloseButtonClicked() { BaseClose(true); }

  void OnCreated() override;
  void OnEnabled() override;
  void OnDestroyed() override;

 private:
  Routine LoadArsenalCR();
  Routine PopulateLibrary();
  ArsenalTokenEntry* MakeEntry(const Ref<SceneObject>& a_parent);  // may return null
  void Add(ArsenalTokenEntry& a_entry, bool a_isNeeded);
  void ShowGreyOnes();

  // Set by the .tree file. Each may be null.
  Ref<SceneObject> m_bgShade;
  Ref<Visual> m_titleText;
  Ref<ScrollView> m_scrollRect;
  Ref<SceneObject> m_zirurAttachPoint;  // parent of the units
  Ref<SceneObject> m_towersAttachPoint;
  Ref<Label> m_requestAmountCommon;
  Ref<Label> m_requestAmountRare;
  Ref<Visual> m_requestsAllowedText;
  int32_t m_arsenalTokenEntryTID = 0;
  Ref<LocalizationText> m_titleLocText;

  Ref<TokenActionsUI> m_tokenActionsUI;
  Ref<ArsenalTokenEntry> m_currentSelectedUnitItem;
  std::vector<Ref<ArsenalTokenEntry>> m_grey;
};

}  // namespace qorv
