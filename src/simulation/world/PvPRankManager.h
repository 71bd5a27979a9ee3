// The PvP bands, and the prepared towns that can replace real opponents in each band.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "foundation/types/Enums.h"
#include "simulation/game/CoreManager.h"

namespace qorv {

class LocalizationText;

class PvPBandTemplate : public Object {
  QORV_TYPE(PvPBandTemplate, Object)
 public:
  enum class BandCategory : int32_t { Beginner, Standard, Legendary };

  PvPBandTemplate();
  ~PvPBandTemplate() override;
  int32_t BandScore() const { return ID * 100; }

  int32_t ID = 0;
  Ref<LocalizationText> DisplayName;
  Ref<LocalizationText> FlavorText;
  std::string DebugName;
  int32_t VictoryPointsNeeded = 0;  // with one point more, the player reaches the next band
  BandCategory Category = BandCategory::Beginner;
  bool SeedTownsOnly = false;
  bool HasChallenge = false;
  bool IsRepeatable = false;
  int32_t PipsLost = 0;
  int32_t DailyTokenDonationLimit = 0;
};
QORV_ENUM(PvPBandTemplate::BandCategory)

class PvPSeedTownInfo : public Object {
  QORV_TYPE(PvPSeedTownInfo, Object)
 public:
  const std::vector<int32_t>& SeedTownTIDs() const { return m_seedTownTIDs; }

 private:
  std::vector<int32_t> m_seedTownTIDs;
};

// The assets with the bands and the prepared towns.
class PvPRankManifestContainer : public TemplateObject {
  QORV_TYPE(PvPRankManifestContainer, TemplateObject)
 public:
  std::vector<Ref<PvPBandTemplate>> PvPBandTemplates;
};
class PvPRankSeedTownInfoContainer : public TemplateObject {
  QORV_TYPE(PvPRankSeedTownInfoContainer, TemplateObject)
 public:
  std::vector<Ref<PvPSeedTownInfo>> PVPSeedTowns;
};

class PvPRankManager : public ManagerOf<PvPRankManager> {
  QORV_TYPE(PvPRankManager, CoreManager)
 public:
  static constexpr int32_t PVP_RANK_MANIFEST_TID = 1564327912;
  static constexpr int32_t PVP_SEED_TOWN_INFO_TID = 327592484;
  static constexpr const char* c_bandELOBoard = "BandELOBoard";
  static constexpr const char* s_globalELOBoard = "GlobalELO";

  class PvPRankManifest : public CoreManifest {
    QORV_TYPE(PvPRankManifest, CoreManifest)
   public:
    bool InitFromAsset(TemplateObject* a_asset) override;
    void OnPostLoad();
    std::vector<Ref<PvPBandTemplate>> PvPBandTemplates;
    std::map<int32_t, Ref<PvPBandTemplate>> PvPBandDictionary;
  };
  class PvPSeedTownManifest : public CoreManifest {
    QORV_TYPE(PvPSeedTownManifest, CoreManifest)
   public:
    bool InitFromAsset(TemplateObject* a_asset) override;
    std::vector<Ref<PvPSeedTownInfo>> PVPSeedTowns;
  };

  PvPRankManager();
  ~PvPRankManager() override;
  void InitializeManager() override;

  PvPBandTemplate* GetPvPBand(int32_t a_bandID) const;  // the first band if the id is unknown
  PvPBandTemplate* GetPvPBandFromScore(int32_t a_score) const;
  PvPBandTemplate* GetPvPBandByDebugName(const std::string& a_debugName) const;
  std::string GetPvPBandName(int32_t a_bandID) const;
  std::string GetPvPBandDebugName(int32_t a_bandID) const;
  static std::string GetBandLeaderboardName(int32_t a_bandID);
  const std::vector<int32_t>* GetBankSeedTowns(int32_t a_seedRank) const;  // null if the rank is unknown

  Ref<PvPRankManifest> Manifest;
  Ref<PvPSeedTownManifest> RankSeedTowns;

 private:
  template <class Test>
  PvPBandTemplate* Find(const Test& a_test) const;
};

// The highest and lowest rating of the players in each defence band, as received from the server.
class BandSegmentData : public Object {
  QORV_TYPE(BandSegmentData, Object)
 public:
  Enums::SURVIVALREWARDBAND Band = Enums::SURVIVALREWARDBAND::BRONZE;
  int32_t HighestElo = 0;
  int32_t LowestElo = 0;
};
class BandLeadersResponse : public Object {
  QORV_TYPE(BandLeadersResponse, Object)
 public:
  std::vector<Ref<BandSegmentData>> SegmentData;
  int32_t ResultsNeeded = 0;
};

}  // namespace qorv
