// Templates of the benefits that close friends give each other. The game server decides who gets them.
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

// A benefit with several steps. Completing a step in time unlocks the next one, with a better reward.
class CloseFriendsBenefitTemplate final : public Object {
  QORV_TYPE(CloseFriendsBenefitTemplate, Object)
 public:
  CloseFriendsBenefitTemplate();
  ~CloseFriendsBenefitTemplate() override;

  bool CanContinue(int32_t a_completionCount) const { return m_limit < 0 || a_completionCount < m_limit; }
  // a_chainIndex must be the index of an existing step.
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
  std::vector<Ref<ServerShared::ResultList>> m_results;  // by step
  int32_t m_limit = 0;                                   // maximum number of completions; negative: unlimited
  int32_t m_benefitInterval = 0;
  std::vector<int32_t> m_chainLifetime;  // by step, in minutes

 private:
  bool Contains(int32_t a_chainIndex, const TypeInfo& a_result) const;
};

// The content of the manifest file.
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
    // If several templates have the same id, only the first one is used.
    std::optional<std::map<int32_t, Ref<CloseFriendsBenefitTemplate>>> Dictionary;
  };

  CloseFriendsBenefitManager();
  ~CloseFriendsBenefitManager() override;
  void InitializeManager() override;
  CloseFriendsBenefitTemplate* FindBenefit(int32_t a_templateID) const;  // null if the id is unknown

  Ref<CloseFriendsBenefitManifest> Manifest;
};

// Names the player who caused an event between close friends.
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
