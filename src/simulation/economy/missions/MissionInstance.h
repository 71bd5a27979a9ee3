// The missions of a player. The results of the MissionTemplate increase the progress. When it reaches the goal, the
// player can collect the reward from the game server. A mission group contains several missions and has an expiration
// time.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "foundation/Ref.h"
#include "foundation/time/DateTime.h"

namespace qorv {

class CompletedMissionResponseData;
class LocalizationText;
class LogSubSystem;
class LootTableRewards;
class MadlibBlock;
class MissionGroupTemplate;
class MissionTemplate;
class QSJsonReader;
class SyncedExpirationDate;
namespace ServerShared {
class EventParticipant;
}

// Anything with a progress: missions and the activities of reward bars.
class IProgressContainer {
  QORV_INTERFACE(IProgressContainer)
  virtual ~IProgressContainer() = default;
  virtual int32_t Progress() const = 0;
  virtual void SetProgress(int32_t a_progress) = 0;
};

class MissionInstance : public Object, public IProgressContainer {
  QORV_TYPE(MissionInstance, Object)
 public:
  enum class MissionFlags : int32_t { None = 0, Completed = 1, Collected = 2 };
  using CollectedCallback = std::function<void(LootTableRewards*)>;  // null if nothing was granted

  MissionInstance() = default;
  explicit MissionInstance(int32_t a_templateID) : m_missionTemplateID(a_templateID) {}
  explicit MissionInstance(QSJsonReader& a_reader);

  int32_t TemplateID() const { return m_missionTemplateID; }
  virtual MissionTemplate* Template() const;  // null if unknown; such a mission makes no progress
  int32_t Progress() const override { return m_progress; }
  void SetProgress(int32_t a_progress) override;  // clamped to the goal
  int32_t Goal() const;
  LocalizationText* DisplayName() const;
  LocalizationText* Description() const;

  bool IsCompleted() const { return Has(MissionFlags::Completed); }
  void SetIsCompleted(bool a_value) { SetFlag(MissionFlags::Completed, a_value); }
  bool HasBeenCollected() const { return Has(MissionFlags::Collected); }
  void SetHasBeenCollected(bool a_value) { SetFlag(MissionFlags::Collected, a_value); }
  // Also marks the mission as completed if it has reached its goal.
  bool IsComplete();
  bool CollectedReward() const;  // also true if it is unknown, or complete without a reward

  virtual void ProcessEvent(ServerShared::EventParticipant& a_event);
  virtual void RequestCollectReward(CollectedCallback a_callback);
  void GrantResponseRewards(LootTableRewards& a_rewards);
  void SyncMissionToVTS(const CompletedMissionResponseData& a_record);

  Ref<MadlibBlock> GetDescriptionMadlibs();
  std::string GetCollectButtonText();

 protected:
  virtual void OnCompleted();
  void AddProgressArgs(MadlibBlock& a_block);

  int32_t m_missionTemplateID = 0;
  int32_t m_progress = 0;
  MissionFlags m_flags = MissionFlags::None;

 private:
  bool Has(MissionFlags a_flag) const { return (int32_t(m_flags) & int32_t(a_flag)) != 0; }
  void SetFlag(MissionFlags a_flag, bool a_value);
  void MarkAsCompleted(const MissionTemplate& a_template);
};
QORV_ENUM(MissionInstance::MissionFlags)

class MissionGroupInstance : public MissionInstance {
  QORV_TYPE(MissionGroupInstance, MissionInstance)
 public:
  static LogSubSystem& SubSys;

  MissionGroupInstance();
  explicit MissionGroupInstance(QSJsonReader& a_reader);
  MissionGroupInstance(const MissionGroupTemplate& a_template, Ref<SyncedExpirationDate> a_resetTime);
  ~MissionGroupInstance() override;

  MissionTemplate* Template() const override;
  int32_t MissionCount() const { return static_cast<int32_t>(m_subMissions.size()); }
  const std::vector<Ref<MissionInstance>>& SubMissions() const { return m_subMissions; }
  MissionInstance* GetSubMission(int32_t a_index) const;  // null if there is none
  LocalizationText* GetSubMissionDescription(int32_t a_index) const;
  Ref<MadlibBlock> GetSubMissionMadLibs(int32_t a_index) const;

  DateTime ExpirationTime() const;  // 1970 if there is none
  SyncedExpirationDate* ExperationDate() const;
  bool IsExpired() const;
  bool IsTimed() const;
  void ResetTimer(Ref<SyncedExpirationDate> a_resetTime);
  // Restarts the first and the last mission, or all of them if a_forceResetAll is true or their number has changed.
  void Reset(const MissionGroupTemplate& a_template, Ref<SyncedExpirationDate> a_resetTime, bool a_forceResetAll);

  void ProcessEvent(ServerShared::EventParticipant& a_event) override;
  void RequestCollectReward(CollectedCallback a_callback) override;

 protected:
  void OnCompleted() override;

 private:
  void RemoveMissing() { std::erase(m_subMissions, nullptr); }

  std::vector<Ref<MissionInstance>> m_subMissions;
  Ref<SyncedExpirationDate> m_expirationTime;
};

}  // namespace qorv
