#include "ui/offers/DMDisplayEntry.h"

#include <algorithm>

#include "engine/screen/Button.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitManager.h"
#include "simulation/units/UnitTemplate.h"
#include "store/offers/DMOfferDisplayData.h"
#include "store/offers/DMOfferSettings.h"
#include "store/shop/shelves/QorvDustStoreCrystalSlotItem.h"
#include "ui/army/TokenSettings.h"
#include "ui/army/TokenView.h"
#include "ui/army/UnitDetailsUI.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/flow/OpenScreen.h"
#include "ui/hud/ResourceSettings.h"
#include "ui/safes/RewardToken.h"

namespace qorv {

QORV_DESCRIBE(DMDisplayEntry) {
  QORV_FIELDS(m_quantityText, m_itemNameText, m_tokenIcon, m_typeIcon, m_safeIcon, m_extraCardImages, m_bgImage,
              m_freeObject, m_extraGoldImage, m_tokenCoverImage, m_glowImage, m_tokenView, m_entryButton);
  QORV_METHODS(OnEntryClicked);
}

DMDisplayEntry::DMDisplayEntry() = default;
DMDisplayEntry::~DMDisplayEntry() = default;

static std::string TextOf(LocalizationText* a_text) {
  return a_text ? a_text->Text() : "";
}

void DMDisplayEntry::OnCreated() {
  UIUtils::SetInteractive(m_entryButton, false);
}

// --- Products ---

struct DMDisplayEntry::Token {
  Enums::RARITY rarity;
  std::string name;
  int32_t portrait;
  int32_t icon;

  explicit Token(const RewardToken& a_token)
      : rarity(a_token.unit ? a_token.unit->Rarity : a_token.tower->m_rarity),
        name(TextOf(a_token.unit ? a_token.unit->DisplayName() : a_token.tower->DisplayName.Get())),
        portrait(a_token.unit ? a_token.unit->GetDMTokenPortrait() : a_token.tower->GetDMTokenPortrait()),
        icon(a_token.unit ? a_token.unit->GetIcon() : a_token.tower->GetInspectionIcon()) {}
};

void DMDisplayEntry::Init(const DMOfferDisplayData& a_product, TokenSize a_size, bool a_showX) {
  m_unitId = m_towerId = INVALID_ID;
  m_rarity = a_product.DisplayRarity();
  ShowQuantity(a_product.GetProduct().quantity, false);
  ShowNameAs(a_product.GetItemName(), DMOfferSettings::Current()->GetDisplayEntryTextColor(m_rarity));
  ShowSlots(false, true, false);
  EnableExtraCards(true);
  if (const SafeTemplate* safe = a_product.GetSafe()) {
    const auto token = std::ranges::find_if(safe->LootTableIDs, [&](const Ref<SafeTemplate::LootEntry>& a_entry) {
      return a_entry && RewardToken(*safe, *a_entry);
    });
    if (token == safe->LootTableIDs.end()) {
      ShowSafe(a_product, *safe, a_size);
    } else {
      const RewardToken held(*safe, **token);
      if (held.unit) m_unitId = held.unit->UnitTemplateID;
      if (held.tower) m_towerId = held.tower->TemplateID;
      ShowToken(Token(held), a_size);
      ShowQuantity((*token)->m_overrideAmount, a_showX);
      UIUtils::SetActive(m_freeObject, (*token)->m_freeInDMOffer);
    }
    if (m_glowImage) m_glowImage->SetColor(DMOfferSettings::Current()->GetAnimationGlowColor(m_rarity));
  }
  UIUtils::SetInteractive(m_entryButton, m_unitId != INVALID_ID || m_towerId != INVALID_ID);
}

void DMDisplayEntry::ShowToken(const Token& a_token, TokenSize a_size) {
  m_rarity = a_token.rarity;
  const bool hasPortrait = a_size == TokenSize::Small && a_token.portrait != 0;
  const GameDataContainer& game = GameSettings::Game();
  SpriteDisplayData::UpdateImage(m_typeIcon, hasPortrait ? a_token.portrait : game.GetBlankTokenIcon(a_size, m_rarity));
  if (!hasPortrait) SpriteDisplayData::UpdateImage(m_tokenIcon, a_token.icon);
  ShowSlots(!hasPortrait, true, false);
  ShowNameAs(a_token.name, DMOfferSettings::Current()->GetDisplayEntryTextColor(m_rarity));
  SpriteDisplayData::UpdateImage(m_bgImage, DMOfferSettings::Current()->GetDisplayEntryBackgrounds(m_rarity));
  SpriteDisplayData::UpdateImage(m_tokenCoverImage, game.GetTokenCoverIcon(m_rarity));
  SetRarityColorsOnExtraCard(m_rarity, false);
}

void DMDisplayEntry::ShowSafe(const DMOfferDisplayData& a_product, const SafeTemplate& a_safe, TokenSize a_size) {
  SpriteDisplayData::UpdateImage(m_safeIcon, a_size == TokenSize::Small ? a_safe.GetSmallIcon() : a_safe.GetIcon());
  ShowSlots(false, false, true);
  EnableExtraCards(false);
  const bool holdsFree = std::ranges::any_of(a_safe.LootTableIDs, [](const Ref<SafeTemplate::LootEntry>& a_entry) {
    return a_entry && a_entry->m_freeInDMOffer;
  });
  UIUtils::SetActive(m_freeObject, holdsFree || a_product.IsFreeItem());
  SpriteDisplayData::UpdateImage(m_bgImage, DMOfferSettings::Current()->GetDisplayEntryBackgrounds(a_safe.Rarity));
}

// --- Tokens of a rarity ---

namespace {

enum class Kind { Unit, Tower, Any };
struct TokenTable {
  int32_t id;
  Kind kind;
  Enums::RARITY rarity;
};

// Maps the ids of loot tables to the kind and rarity of their tokens.
TokenTable FindTable(int32_t a_id) {
  using enum Kind;
  using enum Enums::RARITY;
  static constexpr TokenTable c_tables[] = {
      {11, Unit, COMMON},  {12, Unit, RARE},    {13, Unit, EPIC},        {14, Unit, LEGENDARY},
      {21, Tower, COMMON}, {22, Tower, RARE},   {23, Tower, EPIC},       {24, Tower, LEGENDARY},
      {50, Any, COMMON},   {51, Any, RARE},     {52, Any, EPIC},         {53, Any, LEGENDARY},
      {8004, Unit, EPIC},  {8002, Tower, EPIC}, {8003, Unit, LEGENDARY}, {8001, Tower, LEGENDARY}};
  const auto* found = std::ranges::find(c_tables, a_id, &TokenTable::id);
  return found == std::end(c_tables) ? TokenTable{a_id, Unit, NONE} : *found;
}

}  // namespace

void DMDisplayEntry::Init(const SafeTemplate::LootEntry& a_entry, TokenSize a_size, bool a_useAlacarteBG,
                          bool a_showX) {
  const TokenTable table = FindTable(a_entry.m_lootTableID);
  m_rarity = table.rarity;
  m_isUnit = table.kind != Kind::Tower;
  m_isTower = table.kind == Kind::Tower;

  const Ref<DMOfferSettings> looks = DMOfferSettings::Current();
  const GameDataContainer& game = GameSettings::Game();
  LocalizationText* word = looks->UnitRarityText();
  int32_t icon = game.GetUnitTokenIcon(a_size, m_rarity);
  if (table.kind == Kind::Tower) {
    word = looks->TowerRarityText();
    icon = game.GetTowerTokenIcon(a_size, m_rarity);
  } else if (table.kind == Kind::Any) {
    word = looks->TokenText();
    icon = game.GetGenericTokenIcon(a_size, m_rarity);
  }
  const bool hasName = m_rarity != Enums::RARITY::NONE;
  ShowNameAs(hasName ? TextOf(GameSettings::Tokens().GetTextForRarity(m_rarity)) + " " + TextOf(word) : "",
             looks->GetDisplayEntryTextColor(m_rarity));
  SpriteDisplayData::UpdateImage(m_typeIcon, icon);
  SetRarityColorsOnExtraCard(m_rarity, a_useAlacarteBG);
  SpriteDisplayData::UpdateImage(m_bgImage, a_useAlacarteBG ? looks->GetAlacarteRarityTokenBG(m_rarity)
                                                            : looks->GetDisplayEntryBackgrounds(m_rarity));
  SpriteDisplayData::UpdateImage(m_tokenCoverImage, game.GetTokenCoverIcon(m_rarity));
  if (m_glowImage) m_glowImage->SetColor(looks->GetAnimationGlowColor(m_rarity));
  ShowQuantity(a_entry.m_overrideAmount, a_showX);
  UIUtils::SetActive(m_freeObject, a_entry.m_freeInDMOffer);
}

// Recognises only loot tables 12 to 24 and returns COMMON for all others, such as generic tokens.
Enums::RARITY DMDisplayEntry::GetRarityFromTokenLoot(const SafeTemplate::LootEntry& a_entry) {
  const bool isOffered = a_entry.m_lootTableID >= 12 && a_entry.m_lootTableID <= 24;
  const Enums::RARITY rarity = FindTable(a_entry.m_lootTableID).rarity;
  return isOffered && rarity != Enums::RARITY::NONE ? rarity : Enums::RARITY::COMMON;
}

// --- Crystals ---

void DMDisplayEntry::Init(int32_t a_count, Enums::RARITY a_rarity, bool a_isFree) {
  m_rarity = a_rarity;
  ShowNameAs(TextOf(DMOfferSettings::Current()->GetArtifactText(a_rarity)),
             DMOfferSettings::Current()->GetDisplayEntryTextColor(a_rarity));
  SpriteDisplayData::UpdateImage(m_typeIcon, DMOfferSettings::Current()->ArtifactSprite());
  EnableExtraCards(true);
  ShowArtifacts(a_count, false, a_isFree);
}

void DMDisplayEntry::InitArtifact(int32_t a_count, Enums::FACTION a_faction, Enums::RARITY a_rarity, bool a_showX,
                                  TokenSize a_size, bool a_useStackedToken) {
  m_rarity = a_rarity;
  ShowNameAs(QorvDustStoreCrystalSlotItem::GetCrystalDisplayName(a_rarity, a_faction, -1),
             DMOfferSettings::Current()->GetDisplayEntryTextColor(a_rarity));
  const GameDataContainer& game = GameSettings::Game();
  SpriteDisplayData::UpdateImage(m_typeIcon, a_useStackedToken
                                                 ? game.GetArtifactTokenIcon(a_size, a_rarity)
                                                 : GameSettings::Tokens().GetIconForFaction(a_faction, true));
  if (a_useStackedToken) SpriteDisplayData::UpdateImage(m_tokenCoverImage, game.GetTokenCoverIcon(a_rarity));
  EnableExtraCards(false);
  UIUtils::SetActive(m_glowImage, a_rarity >= Enums::RARITY::EPIC);
  ShowArtifacts(a_count, a_showX, false);
}

void DMDisplayEntry::ShowArtifacts(int32_t a_count, bool a_showX, bool a_isFree) {
  ShowQuantity(a_count, a_showX);
  SpriteDisplayData::UpdateImage(m_bgImage, DMOfferSettings::Current()->GetDisplayEntryBackgrounds(m_rarity));
  ShowSlots(false, true, false);
  UIUtils::SetActive(m_freeObject, a_isFree);
  SetRarityColorsOnExtraCard(m_rarity, false);
  if (m_tokenView) m_tokenView->Init(m_rarity);
}

// --- Currencies ---

void DMDisplayEntry::Init(Enums::RTYPE a_resource, int32_t a_amount, bool a_isFree) {
  m_rarity = Enums::RARITY::COMMON;
  ShowSlots(false, false, true);
  ShowCurrency(a_resource, a_amount, a_isFree, m_safeIcon);
}
void DMDisplayEntry::InitResourceSingleOffer(Enums::RTYPE a_resource, int32_t a_amount, bool a_isFree) {
  m_rarity = Enums::RARITY::STARTER;
  ShowSlots(false, true, false);
  ShowCurrency(a_resource, a_amount, a_isFree, m_typeIcon);
}
void DMDisplayEntry::ShowCurrency(Enums::RTYPE a_resource, int32_t a_amount, bool a_isFree,
                                  const Ref<Picture>& a_icon) {
  SpriteDisplayData::UpdateImage(a_icon, GameSettings::Resources().GetResourceIcon(a_resource, true));
  EnableExtraCards(false);
  ShowQuantity(a_amount, false);
  if (m_itemNameText) m_itemNameText->SetText(TextOf(DMOfferSettings::Current()->GetCurrencyText(a_resource)));
  UIUtils::SetActive(m_freeObject, a_isFree);
}

// --- Single elements ---

void DMDisplayEntry::ShowSlots(bool a_hasToken, bool a_hasType, bool a_hasSafe) {
  UIUtils::SetActive(m_tokenIcon, a_hasToken);
  UIUtils::SetActive(m_typeIcon, a_hasType);
  UIUtils::SetActive(m_safeIcon, a_hasSafe);
}
void DMDisplayEntry::ShowNameAs(const std::string& a_name, Color a_color) {
  if (!m_itemNameText) return;
  m_itemNameText->SetText(a_name);
  m_itemNameText->SetColor(a_color);
}
void DMDisplayEntry::ShowQuantity(int32_t a_quantity, bool a_showX) {
  if (m_quantityText) m_quantityText->SetText((a_showX ? "x" : "") + std::to_string(a_quantity));
}

void DMDisplayEntry::SetItemNameActive(bool a_active) {
  UIUtils::SetActive(m_itemNameText, a_active);
}
void DMDisplayEntry::SetQuantityActive(bool a_active) {
  UIUtils::SetActive(m_quantityText, a_active);
}
void DMDisplayEntry::ShowExtraGoldImage(bool a_show) {
  UIUtils::SetActive(m_extraGoldImage, a_show);
}
void DMDisplayEntry::SetAmountTextSize(int32_t a_size) {
  constexpr float c_smallestAmount = 11;
  if (!m_quantityText) return;
  m_quantityText->SetSize(static_cast<float>(a_size));
  m_quantityText->SetFitSizes(c_smallestAmount, static_cast<float>(a_size));
}
void DMDisplayEntry::SetDescriptionColor(Color a_color) {
  if (m_itemNameText) m_itemNameText->SetColor(a_color);
}
void DMDisplayEntry::SetRotationOnQuantityText(Vector3 a_degrees) {
  if (m_quantityText) m_quantityText->Owner().SetLocalRotation(Quaternion::FromEuler(a_degrees));
}
void DMDisplayEntry::FlipScale(bool a_isFlipped) {
  const Vector3 scale(a_isFlipped ? -1 : 1, 1, 1);
  Owner().SetLocalScale(scale);
  Owner().SetLocalRotation(Quaternion::FromEuler({0, 0, a_isFlipped ? -15.0f : 15.0f}));
  if (m_quantityText) m_quantityText->Owner().SetLocalScale(scale);
  if (m_typeIcon) m_typeIcon->Owner().SetLocalScale(scale);
}
void DMDisplayEntry::EnableExtraCards(bool a_enable) {
  for (const Ref<Picture>& image : m_extraCardImages) UIUtils::SetActive(image, a_enable);
}
void DMDisplayEntry::SetRarityColorsOnExtraCard(Enums::RARITY a_rarity, bool a_useAlacarteTokenBG) {
  const int32_t card = a_useAlacarteTokenBG ? DMOfferSettings::Current()->GetAlacarteRarityTokenBG(a_rarity)
                                            : DMOfferSettings::Current()->GetDisplayEntryCardBackgrounds(a_rarity);
  for (const Ref<Picture>& image : m_extraCardImages) SpriteDisplayData::UpdateImage(image, card);
}

// --- Details ---

UnitDetailsUI* DMDisplayEntry::CreateUnitDetailsPopup() const {
  auto* details = OpenScreen<UnitDetailsUI>(&QorvUISettings::UnitDetailsNoCharUITID);
  if (!details) return nullptr;
  details->TurnOnClickBlocker(true);
  details->SkipUIRendererCleanup = true;
  return details;
}

void DMDisplayEntry::OnEntryClicked() {
  const Ref<UnitTemplate> unit = m_unitId == INVALID_ID ? nullptr : UnitManager::Get().FindUnit(m_unitId);
  const Ref<TowerDataTemplate> tower =
      m_towerId == INVALID_ID ? nullptr : BuildingManager::Get().FindTowerData(m_towerId);
  UnitDetailsUI* details = unit || tower ? CreateUnitDetailsPopup() : nullptr;
  if (!details) return;
  unit ? details->DisplayAsOwned(*unit) : details->DisplayAsOwned(*tower);
}

}  // namespace qorv
