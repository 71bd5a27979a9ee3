#include "simulation/world/PvPRankManager.h"

#include <algorithm>

#include <fmt/format.h>

#include "foundation/json/JsonMarks.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "serialization/ETLAttributes.h"

namespace qorv {

QORV_DESCRIBE_ENUM(PvPBandTemplate::BandCategory) {
  using enum PvPBandTemplate::BandCategory;
  type.In<PvPBandTemplate>();
  type.Members("Beginner, Standard, Legendary", {Beginner, Standard, Legendary});
}
QORV_DESCRIBE(PvPBandTemplate) {
  QORV_FIELDS(ID, DisplayName, FlavorText, DebugName, VictoryPointsNeeded, Category, SeedTownsOnly, HasChallenge,
              IsRepeatable, PipsLost, DailyTokenDonationLimit);
}
QORV_DESCRIBE(PvPSeedTownInfo) {
  QORV_FIELDS(m_seedTownTIDs);
}
QORV_DESCRIBE(PvPRankManifestContainer) {
  QORV_FIELDS(PvPBandTemplates);
}
QORV_DESCRIBE(PvPRankSeedTownInfoContainer) {
  type.With(New<CreateETLObjectTypeAttribute>("PvPRankSeedTownInfoContainer"));
  QORV_FIELDS(PVPSeedTowns);
}
QORV_DESCRIBE(BandSegmentData) {
  QORV_FIELDS(Band, HighestElo, LowestElo);
}
QORV_DESCRIBE(BandLeadersResponse) {
  QORV_FIELDS(SegmentData, ResultsNeeded);
}
QORV_DESCRIBE(PvPRankManager) {}
QORV_DESCRIBE(PvPRankManager::PvPRankManifest) {
  type.In<PvPRankManager>();
  QORV_FIELDS(PvPBandTemplates);
  type.Method("OnPostLoad", &Self::OnPostLoad).With(New<JsonAfterRead>());
}
QORV_DESCRIBE(PvPRankManager::PvPSeedTownManifest) {
  type.In<PvPRankManager>();
  QORV_FIELDS(PVPSeedTowns);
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

PvPRankManager::PvPRankManager() {
  InitializeManager();
}
PvPRankManager::~PvPRankManager() = default;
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
