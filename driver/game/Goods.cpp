#include "driver/game/Goods.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <cstdlib>
#include <iterator>
#include <utility>

#include "driver/screens/SeenScreen.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Effects.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/town/TownData.h"
#include "simulation/world/PvPData.h"
#include "ui/hud/ResourceBarPanel.h"
#include "ui/hud/ResourceHUD.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"

namespace qorv {

constexpr std::array c_resources = {std::pair(Enums::RTYPE::GOLD, "GOLD"), std::pair(Enums::RTYPE::TP, "TP"),
                                    std::pair(Enums::RTYPE::DUST, "DUST")};

static std::string TokensOf(int32_t a_unit) {
  return "tokens of " + std::to_string(a_unit);
}

// Parses a number such as "1,250".
static int32_t NumberIn(const std::string& a_text) {
  std::string digits;
  std::ranges::copy_if(a_text, std::back_inserter(digits), [](char a) { return a == '-' || (a >= '0' && a <= '9'); });
  return std::atoi(digits.c_str());
}

Goods::Amounts Goods::InGame() {
  const PlayerData& player = *PlayerData::Current();
  Amounts amounts;
  for (const auto& [type, name] : c_resources) amounts[name] = player.Info->GetResourceBalance(type);
  amounts["crystals"] = static_cast<int32_t>(player.Info->CrystalInventory->AllCrystals().size());
  for (const Ref<CitizenData>& unit : player.Town->AllCitizens) {
    amounts[TokensOf(unit->TemplateID())] = unit->RewardTokens();
  }
  return amounts;
}

Goods::Amounts Goods::OnServer(const Json& a_record) {
  const Json& info = a_record["Info"];
  Amounts amounts;
  for (const auto& [type, name] : c_resources) {
    amounts[name] = static_cast<int32_t>(info["ResourceAmount"]["m_resources"][name].AsInt().value_or(0));
  }
  amounts["crystals"] = static_cast<int32_t>(info["CrystalInventory"]["m_crystals"].Items().size());
  for (const Json& unit : a_record["Town"]["AllCitizens"].Items()) {
    amounts[TokensOf(static_cast<int32_t>(unit["TID"].AsInt().value_or(0)))] =
        static_cast<int32_t>(unit["TOK"].AsInt().value_or(0));
  }
  return amounts;
}

std::string Goods::Differences(const Amounts& a_expected, const Amounts& a_found) {
  std::string text;
  for (const auto& [name, amount] : a_found) {
    const auto expected = a_expected.find(name);
    const int32_t other = expected == a_expected.end() ? 0 : expected->second;
    if (other != amount) text += fmt::format("{}: {} instead of {}; ", name, amount, other);
  }
  return text;
}

std::string Goods::Differences(const Json& a_record) {
  const Amounts amounts = InGame();
  std::string text = Differences(OnServer(a_record), amounts);
  if (!text.empty()) text = "in the game " + text;
  const std::string seen = DifferencesOnScreen();
  return seen.empty() ? text : text + "on the display " + seen;
}

std::string Goods::DifferencesOnScreen() {
  Amounts seen;
  for (const auto& [type, name] : c_resources) {
    const ResourceBarPanel* bar = ResourceHUD::Get().GetResourceBar(type);
    if (!bar || !bar->Owner().Shown()) continue;
    const Ref<FadeGroup>& content = bar->OverlayCanvasGroup();  // not a child of the bar while it is above a window
    seen[name] = NumberIn(SeenScreen(&content->Owner()).Text("Plate/Amount"));
  }
  const PlayerData& player = *PlayerData::Current();
  const Experience& experience = *player.Town->XP;
  const int32_t level = experience.Level();
  Amounts owned = InGame();
  owned["level"] = level;
  owned["experience"] = experience.Points() - (level > 1 ? experience.CurrentLevelXP(level) : 0);
  owned["trophies"] = player.PvP->DisplayELO();
  const SeenScreen plate(&WorldRegionTownNameHUDUI::Get().Owner());
  const auto read = [&](const char* a_name, const char* a_path) {
    const std::string text = plate.Text(a_path);
    if (!text.empty()) seen[a_name] = NumberIn(text.substr(0, text.find('/')));  // such as "12/100"
  };
  read("level", "Town/Star/Level");
  read("trophies", "Rating/Trophies/Amount");
  if (level < Experience::MaxLevel()) read("experience", "Town/Experience");
  return Differences(owned, seen);
}

}  // namespace qorv
