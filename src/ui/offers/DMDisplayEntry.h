// A tile for an item of an offer or safe: icon, background by rarity, name and quantity.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/scene/Component.h"
#include "foundation/math/Vectors.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/game/GameDataContainer.h"

namespace qorv {

class Button;
class DMOfferDisplayData;
class Label;
class Picture;
class TokenView;
class UnitDetailsUI;

class DMDisplayEntry final : public Component {
  QORV_TYPE(DMDisplayEntry, Component)
 public:
  static constexpr int32_t INVALID_ID = -1;

  DMDisplayEntry();
  ~DMDisplayEntry() override;

  // Shows a product. If it contains tokens of a specific unit or tower, shows that one instead, and tapping it opens
  // its details.
  void Init(const DMOfferDisplayData& a_product, TokenSize a_size, bool a_showX);
  // Shows tokens of any unit or tower of a rarity.
  void Init(const SafeTemplate::LootEntry& a_entry, TokenSize a_size, bool a_useAlacarteBG, bool a_showX);
  // Show crystals: Init with a generic icon, InitArtifact with the icon of their faction or rarity.
  void Init(int32_t a_count, Enums::RARITY a_rarity, bool a_isFree);
  void InitArtifact(int32_t a_count, Enums::FACTION a_faction, Enums::RARITY a_rarity, bool a_showX, TokenSize a_size,
                    bool a_useStackedToken);
  // Show a currency: Init on cards, InitResourceSingleOffer on DMOfferUISingle, where it is sorted after all other
  // items.
  void Init(Enums::RTYPE a_resource, int32_t a_amount, bool a_isFree);
  void InitResourceSingleOffer(Enums::RTYPE a_resource, int32_t a_amount, bool a_isFree);

  static Enums::RARITY GetRarityFromTokenLoot(const SafeTemplate::LootEntry& a_entry);
  Enums::RARITY Rarity() const { return m_rarity; }
  bool IsUnit() const { return m_unitId != INVALID_ID || m_isUnit; }
  bool IsTower() const { return m_towerId != INVALID_ID || m_isTower; }

  void SetItemNameActive(bool a_active);
  void ShowName(bool a_show) { SetItemNameActive(a_show); }
  void SetQuantityActive(bool a_active);
  void ShowExtraGoldImage(bool a_show);
  void SetAmountTextSize(int32_t a_size);
  void SetDescriptionColor(Color a_color);
  void SetRotationOnQuantityText(Vector3 a_degrees);
  void FlipScale(bool a_isFlipped);  // tilts the tile to the other side and mirrors it, but not its quantity and icon
  void EnableExtraCards(bool a_enable);
  void SetRarityColorsOnExtraCard(Enums::RARITY a_rarity, bool a_useAlacarteTokenBG);

  void OnEntryClicked();
  void OnCreated() override;

 private:
  // Content of a tile for tokens of one unit or tower.
  struct Token;
  void ShowToken(const Token& a_token, TokenSize a_size);
  void ShowSafe(const DMOfferDisplayData& a_product, const SafeTemplate& a_safe, TokenSize a_size);
  void ShowArtifacts(int32_t a_count, bool a_showX, bool a_isFree);
  void ShowCurrency(Enums::RTYPE a_resource, int32_t a_amount, bool a_isFree, const Ref<Picture>& a_icon);
  void ShowSlots(bool a_hasToken, bool a_hasType, bool a_hasSafe);
  void ShowNameAs(const std::string& a_name, Color a_color);
  void ShowQuantity(int32_t a_quantity, bool a_showX);
  UnitDetailsUI* CreateUnitDetailsPopup() const;

  // Set by the .tree file. Each may be null.
  Ref<Label> m_quantityText;
  Ref<Label> m_itemNameText;
  Ref<Picture> m_tokenIcon;
  Ref<Picture> m_typeIcon;
  Ref<Picture> m_safeIcon;
  std::vector<Ref<Picture>> m_extraCardImages;
  Ref<Picture> m_bgImage;
  Ref<SceneObject> m_freeObject;
  Ref<Picture> m_extraGoldImage;
  Ref<Picture> m_tokenCoverImage;
  Ref<Picture> m_glowImage;
  Ref<TokenView> m_tokenView;
  Ref<Button> m_entryButton;

  Enums::RARITY m_rarity = Enums::RARITY::COMMON;
  int32_t m_unitId = INVALID_ID;
  int32_t m_towerId = INVALID_ID;
  bool m_isUnit = false;
  bool m_isTower = false;
};

}  // namespace qorv
