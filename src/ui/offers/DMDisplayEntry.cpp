#include "ui/offers/DMDisplayEntry.h"

#include <algorithm>

#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "store/offers/DMOfferSettings.h"
#include "ui/army/TokenSettings.h"
#include "ui/base/GameSettings.h"
#include "ui/base/SpriteDisplayData.h"
#include "ui/base/UIUtils.h"

namespace qorv {

QORV_DESCRIBE(DMDisplayEntry) {
  type.Add("m_quantityText", &Self::m_quantityText);
  type.Add("m_itemNameText", &Self::m_itemNameText);
  type.Add("m_typeIcon", &Self::m_typeIcon);
  type.Add("m_extraCardImages", &Self::m_extraCardImages);
  type.Add("m_bgImage", &Self::m_bgImage);
  type.Add("m_freeObject", &Self::m_freeObject);
  type.Add("m_tokenCoverImage", &Self::m_tokenCoverImage);
  type.Add("m_glowImage", &Self::m_glowImage);
}

DMDisplayEntry::DMDisplayEntry() = default;
DMDisplayEntry::~DMDisplayEntry() = default;

namespace {

enum class Kind { Unit, Tower, Any };
struct TokenTable {
  int32_t id;
  Kind kind;
  Enums::RARITY rarity;
};

// The loot tables with tokens of a rarity.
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

const DMOfferSettings& Offers() {
  static const Ref<DMOfferSettings> empty = New<DMOfferSettings>();
  const Ref<TemplateObject> found = GameSettings::Game().DMOfferSettings();
  const auto* settings = dynamic_cast<const DMOfferSettings*>(found.Get());
  return settings ? *settings : *empty;
}

std::string TextOf(LocalizationText* a_text) {
  return a_text ? a_text->Text() : "";
}

}  // namespace

void DMDisplayEntry::Init(const SafeTemplate::LootEntry& a_entry, TokenSize a_size, bool a_useAlacarteBG,
                          bool a_showX) {
  const TokenTable table = FindTable(a_entry.m_lootTableID);
  m_rarity = table.rarity;
  m_isUnit = table.kind != Kind::Tower;
  m_isTower = table.kind == Kind::Tower;

  const GameDataContainer& game = GameSettings::Game();
  LocalizationText* word = Offers().UnitRarityText();
  int32_t icon = game.GetUnitTokenIcon(a_size, m_rarity);
  if (table.kind == Kind::Tower) {
    word = Offers().TowerRarityText();
    icon = game.GetTowerTokenIcon(a_size, m_rarity);
  } else if (table.kind == Kind::Any) {
    word = Offers().TokenText();
    icon = game.GetGenericTokenIcon(a_size, m_rarity);
  }
  if (m_itemNameText) {
    const bool hasName = m_rarity != Enums::RARITY::NONE;
    const std::string rarity = TextOf(GameSettings::Tokens().GetTextForRarity(m_rarity));
    m_itemNameText->SetText(hasName ? rarity + " " + TextOf(word) : "");
    m_itemNameText->SetColor(Offers().GetDisplayEntryTextColor(m_rarity));
  }
  SpriteDisplayData::UpdateImage(m_typeIcon, icon);
  ShowRarity(a_useAlacarteBG);
  ShowQuantity(a_entry.m_overrideAmount, a_showX);
  UIUtils::SetActive(m_freeObject, a_entry.m_freeInDMOffer);
}

void DMDisplayEntry::ShowRarity(bool a_useAlacarteBG) {
  const DMOfferSettings& looks = Offers();
  const int32_t alacarte = looks.GetAlacarteRarityTokenBG(m_rarity);
  const int32_t card = a_useAlacarteBG ? alacarte : looks.GetDisplayEntryCardBackgrounds(m_rarity);
  for (const Ref<Picture>& image : m_extraCardImages) SpriteDisplayData::UpdateImage(image, card);
  SpriteDisplayData::UpdateImage(m_bgImage, a_useAlacarteBG ? alacarte : looks.GetDisplayEntryBackgrounds(m_rarity));
  SpriteDisplayData::UpdateImage(m_tokenCoverImage, GameSettings::Game().GetTokenCoverIcon(m_rarity));
  if (m_glowImage) m_glowImage->SetColor(looks.GetAnimationGlowColor(m_rarity));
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

}  // namespace qorv
