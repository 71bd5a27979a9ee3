// What close friends gain by each other, as it is authored. The game server decides who gets it.
#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "foundation/time/TimeSpan.h"
#include "simulation/economy/rules/EventData.h"
#include "simulation/game/CoreManager.h"

namespace qorv {

namespace ServerShared {
class RequirementList;
class ResultList;
}  // namespace ServerShared

// A chain of steps: each time it is completed in time, the next one brings more.
class CloseFriendsBenefitTemplate final : public Object {
  QORV_TYPE(CloseFriendsBenefitTemplate, Object)
 public:
  CloseFriendsBenefitTemplate();
  ~CloseFriendsBenefitTemplate() override;

  bool CanContinue(int32_t a_completionCount) const { return m_limit < 0 || a_completionCount < m_limit; }
  // These expect a step that there is.
  TimeSpan GetChainLifetime(int32_t a_chainIndex) const;
  template <class T>
  bool Contains(int32_t a_chainIndex) const {
    return Contains(a_chainIndex, T::StaticType());
  }
  bool IsLootBenefit(int32_t a_chainIndex) const;
  bool IsDMBenefit(int32_t a_chainIndex) const;

  int32_t m_templateID = 0;
  std::string m_debugName;
  bool m_friendMustBeOnline = false;
  Ref<ServerShared::RequirementList> m_requirements;
  std::vector<Ref<ServerShared::ResultList>> m_results;  // of the steps
  int32_t m_limit = 0;                                   // below 0: none
  int32_t m_benefitInterval = 0;
  std::vector<int32_t> m_chainLifetime;  // of the steps, in minutes

 private:
  bool Contains(int32_t a_chainIndex, const TypeInfo& a_result) const;
};

// The authored asset.
class CloseFriendsBenefitManifestContainer final : public TemplateObject {
  QORV_TYPE(CloseFriendsBenefitManifestContainer, TemplateObject)
 public:
  std::vector<Ref<CloseFriendsBenefitTemplate>> Templates;
};

class CloseFriendsBenefitManager final : public ManagerOf<CloseFriendsBenefitManager> {
  QORV_TYPE(CloseFriendsBenefitManager, CoreManager)
 public:
  static constexpr int32_t MANIFEST_TID = 973760883;

  class CloseFriendsBenefitManifest final : public CoreManifest {
    QORV_TYPE(CloseFriendsBenefitManifest, CoreManifest)
   public:
    bool InitFromAsset(TemplateObject* a_asset) override;
    void OnPostLoad();
    std::vector<Ref<CloseFriendsBenefitTemplate>> Templates;
    // Of two with one id the first counts.
    std::optional<std::map<int32_t, Ref<CloseFriendsBenefitTemplate>>> Dictionary;
  };

  CloseFriendsBenefitManager();
  ~CloseFriendsBenefitManager() override;
  void InitializeManager() override;
  CloseFriendsBenefitTemplate* FindBenefit(int32_t a_templateID) const;  // may be none

  Ref<CloseFriendsBenefitManifest> Manifest;
};

// By whom an event of close friends came about.
class CloseFriendsEventSourceData final : public ServerShared::EventData {
  QORV_TYPE(CloseFriendsEventSourceData, ServerShared::EventData)
 public:
  explicit CloseFriendsEventSourceData(std::string a_sourceID = "") : m_sourceID(std::move(a_sourceID)) {}
  Ref<EventData> Clone() const override { return New<CloseFriendsEventSourceData>(m_sourceID); }
  const std::string& SourceID() const { return m_sourceID; }

 private:
  std::string m_sourceID;
};

}  // namespace qorv
