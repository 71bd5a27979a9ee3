// Where links into the game lead: each destination has a type, and each type what happens then.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/content/Asset.h"
#include "simulation/game/CoreManager.h"

namespace qorv {

namespace ServerShared {
class ResultList;
}

struct DeepLinkData {
  QORV_STRUCT(DeepLinkData)
  int32_t m_typeID = 0;
  std::string m_destination;
};

class DeepLinkDataManager final : public CoreManager {
  QORV_TYPE(DeepLinkDataManager, CoreManager)
 public:
  DeepLinkDataManager();
  static DeepLinkDataManager* Instance();
  void InitializeManager() override {}
  const DeepLinkData* Find(const std::string& a_destination) const;  // may be none

  std::vector<DeepLinkData> Links;
};

class DeepLinkSettings final : public DataAsset {
  QORV_TYPE(DeepLinkSettings, DataAsset)
 public:
  struct TypeResults {
    QORV_STRUCT(TypeResults)
    int32_t m_typeID = 0;
    Ref<ServerShared::ResultList> m_results;
  };

  DeepLinkSettings();
  ~DeepLinkSettings() override;
  ServerShared::ResultList* GetResultsForDestination(const std::string& a_destination) const;  // may be none

  std::vector<TypeResults> m_results;
};

}  // namespace qorv
