#include "tests/ui/crystals/TestCrystalScreens.h"

#include <algorithm>

#include <fmt/format.h>

#include "net/VTSServerTime.h"
#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "simulation/economy/crystals/CrystalSlotData.h"
#include "simulation/economy/safes/CostTableManager.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/town/TownData.h"
#include "simulation/units/UnitTemplate.h"
#include "ui/army/ArsenalUI.h"
#include "ui/base/boxes/HUDFloatyTxt.h"
#include "ui/crystals/CrystalInventoryPanel.h"
#include "ui/crystals/CrystalInventoryUI.h"
#include "ui/crystals/CrystalInventoryUnitPanel.h"
#include "ui/crystals/EquippedCrystalEntry.h"
#include "ui/flow/QorvUICentralizer.h"

namespace qorv {

TestCrystalScreens::TestCrystalScreens()
    : military(AddUnit(1)), scrapper(AddUnit(3)), tech(AddUnit(4)), mutant(AddUnit(2)) {
  VTSServerTimeResponse response;
  response.UTCNow = game.clock.Utc();
  VTSServerTime::Get().HandleResponse(&response);
  QorvUICentralizer::Instance();  // required by all screens that can display the next level
}
TestCrystalScreens::~TestCrystalScreens() {
  if (ArsenalUI::Instance()) DestroyNow(&ArsenalUI::Instance()->Owner());
}

CitizenData& TestCrystalScreens::AddUnit(int32_t a_id) {
  std::vector<Ref<CitizenData>>& units = game.Player().Town->AllCitizens;
  const auto known = std::ranges::find(units, a_id, [](const Ref<CitizenData>& a) { return a->TemplateID(); });
  if (known != units.end()) return **known;
  return *units.emplace_back(New<CitizenData>(a_id, 1));
}

// --- Test data ---

Ref<CrystalInstance> TestCrystalScreens::Make(int32_t a_slot, const Kind& a_kind) {
  const auto attributes = New<CrystalAttributeData>();
  attributes->Slot = a_slot;
  attributes->Faction = a_kind.faction;
  attributes->Rarity = a_kind.rarity;
  attributes->SetIndex = -1;
  attributes->PrimaryModifierName = a_kind.modifier;
  const auto crystal = New<CrystalInstance>(attributes, a_kind.level);
  crystal->SetIsNew(false);
  return crystal;
}
CrystalInstance* TestCrystalScreens::Own(int32_t a_slot, const Kind& a_kind) {
  Bag().AddExistingCrystal(Make(a_slot, a_kind));
  return Bag().AllCrystals().back().Get();
}
CrystalInstance* TestCrystalScreens::Wear(CitizenData& a_unit, int32_t a_slot, const Kind& a_kind) {
  CrystalInventory bag;
  bag.AddExistingCrystal(Make(a_slot, a_kind));
  EXPECT_TRUE(a_unit.CrystalSlotData->EquipCrystal(0, bag));
  return Worn(a_unit, a_slot);
}
void TestCrystalScreens::SetDust(int32_t a_amount) {
  PlayerInfoData& info = *game.Player().Info;
  info.IncrementResource(DUST, a_amount - info.GetResourceBalance(DUST));
}
void TestCrystalScreens::SetRemovalPrice(int32_t a_dust) {
  CostTableTemplate& prices = *Make(1, Kind())->GetRemoveCostTableAddress().Template();
  prices.m_resourceType = DUST;
  prices.m_costValues = {a_dust};
}

TestScreen TestCrystalScreens::Open(CitizenData* a_selected) {
  ArsenalUI* arsenal = ArsenalUI::OpenArsenalUI(false);
  arsenal->InitCrystalArsenal(a_selected, false);
  game.Settle();
  screen = TestScreen(arsenal);
  return screen;
}

// --- Paths of objects ---

CrystalInventoryUI& TestCrystalScreens::Screen() {
  return *CrystalInventoryUI::Instance();
}
CrystalInventoryPanel& TestCrystalScreens::Grid() {
  return *Scenes::All<CrystalInventoryPanel>().at(0);
}
CrystalInventoryUnitPanel& TestCrystalScreens::Units() {
  return *Screen().UnitPanel();
}

// Names the list item itself, which exists even if its cell is not visible.
template <class Node, class Test>
static std::string Name(const std::vector<Ref<Node>>& a_nodes, const void* a_what, Test a_test) {
  const auto found = std::ranges::find_if(a_nodes, a_test);
  if (found == a_nodes.end()) return "what is in no list";
  const std::string name = fmt::format("{}", a_what);
  (*found)->CullNode()->SetName(name);
  return name;
}

std::string TestCrystalScreens::Cell(const CrystalInstance& a_crystal) {
  Grid().ScrollToCrystal(&a_crystal);
  game.Settle();
  return Name(Grid().Entries(), &a_crystal, [&](const auto& a_node) { return a_node->Data() == &a_crystal; });
}
std::string TestCrystalScreens::Bar(const CitizenData& a_unit) {
  return Name(Units().Entries(), &a_unit,
              [&](const auto& a_node) { return a_node->Data().m_citizenData.Get() == &a_unit; });
}
std::string TestCrystalScreens::Place(const CitizenData& a_unit, int32_t a_slot) {
  for (const auto& node : Units().Entries()) {
    if (node->Data().m_citizenData.Get() != &a_unit || !node->Entry) continue;
    for (int32_t slot = 1; slot <= CrystalSlotData::c_slotCount; ++slot) {
      node->Entry->GetCrystalSlot(slot)->Owner().SetName(fmt::format("Place{}", slot));
    }
  }
  return fmt::format("{}/Place{}", Bar(a_unit), a_slot);
}

template <class Node>
static std::vector<Ref<Node>> AsSeen(std::vector<Ref<Node>> a_nodes) {
  std::ranges::sort(a_nodes, {}, [](const Ref<Node>& a) { return a->CullNode()->Order(); });
  return a_nodes;
}
std::vector<const CrystalInstance*> TestCrystalScreens::Cells() {
  std::vector<const CrystalInstance*> found;
  for (const auto& node : AsSeen(Grid().Entries())) found.push_back(node->Data());
  return found;
}
std::vector<const CitizenData*> TestCrystalScreens::Bars() {
  std::vector<const CitizenData*> found;
  for (const auto& node : AsSeen(Units().Entries())) found.push_back(node->Data().m_citizenData.Get());
  return found;
}

std::string TestCrystalScreens::Said() {
  return Above<HUDFloatyTxt>().Text("Text");
}

// --- Player data and requests ---

CrystalInventory& TestCrystalScreens::Bag() const {
  return *game.Player().Info->CrystalInventory;
}
int32_t TestCrystalScreens::Dust() const {
  return game.Player().Info->GetResourceBalance(DUST);
}
CrystalInstance* TestCrystalScreens::Worn(const CitizenData& a_unit, int32_t a_slot) {
  return a_unit.CrystalSlotData->GetCrystalInSlot(a_slot - 1);
}
std::string TestCrystalScreens::Sent(const char* a_call) {
  const TestServer::Request request = TestServer::Find(a_call);
  return request ? QVServiceClient::ToJson(request->Params()[0].second) : "";
}
void TestCrystalScreens::Agree(const char* a_call) {
  TestServer::Answer(a_call, Sent(a_call));
  game.Settle();
}

}  // namespace qorv
