#include "simulation/world/PvPRankManager.h"

#include <algorithm>

#include <fmt/format.h>

#include "foundation/json/JsonMarks.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"

namespace qorv {

QORV_DESCRIBE_ENUM(PvPBandTemplate::BandCategory) {
  using enum PvPBandTemplate::BandCategory;
  type.In<PvPBandTemplate>();
  type.Members("Beginner, Standard, Legendary", {Beginner, Standard, Legendary});
}
QORV_DESCRIBE(PvPBandTemplate) {
  type.Add("ID", &Self::ID);
  type.Add("DisplayName", &Self::DisplayName);
  type.Add("FlavorText", &Self::FlavorText);
  type.Add("DebugName", &Self::DebugName);
  type.Add("VictoryPointsNeeded", &Self::VictoryPointsNeeded);
  type.Add("Category", &Self::Category);
  type.Add("SeedTownsOnly", &Self::SeedTownsOnly);
  type.Add("HasChallenge", &Self::HasChallenge);
  type.Add("IsRepeatable", &Self::IsRepeatable);
  type.Add("PipsLost", &Self::PipsLost);
  type.Add("DailyTokenDonationLimit", &Self::DailyTokenDonationLimit);
}
QORV_DESCRIBE(PvPSeedTownInfo) {
  type.Add("m_seedTownTIDs", &Self::m_seedTownTIDs);
}
QORV_DESCRIBE(PvPRankManifestContainer) {
  type.Add("PvPBandTemplates", &Self::PvPBandTemplates);
}
QORV_DESCRIBE(PvPRankSeedTownInfoContainer) {
  type.Add("PVPSeedTowns", &Self::PVPSeedTowns);
}
QORV_DESCRIBE(BandSegmentData) {
  type.Add("Band", &Self::Band);
  type.Add("HighestElo", &Self::HighestElo);
  type.Add("LowestElo", &Self::LowestElo);
}
QORV_DESCRIBE(BandLeadersResponse) {
  type.Add("SegmentData", &Self::SegmentData);
  type.Add("ResultsNeeded", &Self::ResultsNeeded);
}
QORV_DESCRIBE(PvPRankManager) {}
QORV_DESCRIBE(PvPRankManager::PvPRankManifest) {
  type.In<PvPRankManager>();
  type.Add("PvPBandTemplates", &Self::PvPBandTemplates);
  type.Method("OnPostLoad", &Self::OnPostLoad).With(New<JsonAfterRead>());
}
QORV_DESCRIBE(PvPRankManager::PvPSeedTownManifest) {
  type.In<PvPRankManager>();
  type.Add("PVPSeedTowns", &Self::PVPSeedTowns);
}

PvPBandTemplate::PvPBandTemplate() = default;
PvPBandTemplate::~PvPBandTemplate() = default;

bool PvPRankManager::PvPRankManifest::InitFromAsset(TemplateObject* a_asset) {
  const auto* container = As<PvPRankManifestContainer>(a_asset);
  if (!container) return false;
  PvPBandTemplates = container->PvPBandTemplates;
  OnPostLoad();
  return true;
}
void PvPRankManager::PvPRankManifest::OnPostLoad() {
  PvPBandDictionary.clear();
  for (const Ref<PvPBandTemplate>& band : PvPBandTemplates) PvPBandDictionary.emplace(band->ID, band);
}
bool PvPRankManager::PvPSeedTownManifest::InitFromAsset(TemplateObject* a_asset) {
  const auto* container = As<PvPRankSeedTownInfoContainer>(a_asset);
  if (container) PVPSeedTowns = container->PVPSeedTowns;
  return container != nullptr;
}

static Ref<PvPRankManager> s_instance;

PvPRankManager::PvPRankManager() {
  s_instance = this;
  InitializeManager();
}
PvPRankManager::~PvPRankManager() = default;
PvPRankManager* PvPRankManager::Instance() {
  return s_instance.Get();
}
void PvPRankManager::InitializeManager() {
  Manifest = LoadManifestJSON<PvPRankManifest>(PVP_RANK_MANIFEST_TID);
  RankSeedTowns = LoadManifestJSON<PvPSeedTownManifest>(PVP_SEED_TOWN_INFO_TID);
}

template <class Test>
PvPBandTemplate* PvPRankManager::Find(const Test& a_test) const {
  if (!Manifest) return nullptr;
  const auto found = std::ranges::find_if(Manifest->PvPBandTemplates, a_test);
  return found == Manifest->PvPBandTemplates.end() ? nullptr : found->Get();
}

PvPBandTemplate* PvPRankManager::GetPvPBand(int32_t a_bandID) const {
  if (!Manifest || Manifest->PvPBandTemplates.empty()) return nullptr;
  const auto found = Manifest->PvPBandDictionary.find(a_bandID);
  return found == Manifest->PvPBandDictionary.end() ? Manifest->PvPBandTemplates.front().Get() : found->second.Get();
}
PvPBandTemplate* PvPRankManager::GetPvPBandFromScore(int32_t a_score) const {
  return Find([&](const auto& a_band) { return a_band->BandScore() == a_score; });
}
PvPBandTemplate* PvPRankManager::GetPvPBandByDebugName(const std::string& a_debugName) const {
  return Find([&](const auto& a_band) { return a_band->DebugName == a_debugName; });
}

std::string PvPRankManager::GetPvPBandName(int32_t a_bandID) const {
  const PvPBandTemplate* band = GetPvPBand(a_bandID);
  return band && band->DisplayName ? band->DisplayName->ToString() : "";
}
std::string PvPRankManager::GetPvPBandDebugName(int32_t a_bandID) const {
  const PvPBandTemplate* band = GetPvPBand(a_bandID);
  return band ? band->DebugName : "";
}
std::string PvPRankManager::GetBandLeaderboardName(int32_t a_bandID) {
  return fmt::format("{}{}{}", c_bandELOBoard, a_bandID <= 9 ? "0" : "", a_bandID);
}
const std::vector<int32_t>* PvPRankManager::GetBankSeedTowns(int32_t a_seedRank) const {
  const bool isKnown = RankSeedTowns && a_seedRank >= 0 && a_seedRank < std::ssize(RankSeedTowns->PVPSeedTowns);
  return isKnown ? &RankSeedTowns->PVPSeedTowns[static_cast<size_t>(a_seedRank)]->SeedTownTIDs() : nullptr;
}

}  // namespace qorv
