// Requests to the guild service that cost something. They are sent after the player's earlier actions, so that the
// server knows the player's current resources. The price is paid when the server has confirmed the request.
//
//   ServerActionManager::Get().EnqueueVTSRequest(
//       New<UsurpGuildMasterQueuedRequest>(guild, 10, 0, onDone, onError));
//
// One of the two callbacks is called, exactly once. Both may be null.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

#include "net/VTSRequest.h"
#include "services/guild/GuildInfo.h"

namespace qorv {

class LocalizationText;

class QueuedGuildRequest : public VTSRequest {
  QORV_TYPE(QueuedGuildRequest, VTSRequest)
 public:
  using Done = std::function<void()>;
  using Failed = std::function<void(const Ref<LocalizationText>&)>;

  ~QueuedGuildRequest() override;
  Routine Process() override;
  // Called if the request is discarded because the account changes or the player is loaded again.
  bool OnFail() override;

 protected:
  QueuedGuildRequest(const char* a_method, Done a_successHandler, Failed a_errorHandler);
  virtual void MakeGuildRequest(Done a_successHandler, Failed a_errorHandler) = 0;

 private:
  void Succeed();
  void Fail(const Ref<LocalizationText>& a_why);

  Done m_successHandler;
  Failed m_errorHandler;
  bool m_receivedResponse = false;
};

class CreateGuildQueuedRequest final : public QueuedGuildRequest {
  QORV_TYPE(CreateGuildQueuedRequest, QueuedGuildRequest)
 public:
  // Throws if the name or the description is empty.
  CreateGuildQueuedRequest(std::string a_name, std::string a_description, std::string a_bannerImage, std::string a_MotD,
                           GuildRecruitmentStatus a_recruiting, std::optional<int32_t> a_minJoinGuildLevel,
                           Done a_successHandler, Failed a_errorHandler);

 protected:
  void MakeGuildRequest(Done a_successHandler, Failed a_errorHandler) override;

 private:
  std::string m_name;
  std::string m_description;
  std::string m_bannerImage;
  std::string m_MotD;
  GuildRecruitmentStatus m_recruting;
  std::optional<int32_t> m_minJoinGuildLevel;
};

class MasterEditGuildQueuedRequest final : public QueuedGuildRequest {
  QORV_TYPE(MasterEditGuildQueuedRequest, QueuedGuildRequest)
 public:
  // Changes only what is given. An empty a_bannerImageKey keeps the banner.
  MasterEditGuildQueuedRequest(std::optional<std::string> a_description,
                               std::optional<GuildRecruitmentStatus> a_recruiting, std::string a_bannerImageKey,
                               std::optional<std::string> a_MotD, std::optional<int32_t> a_minJoinGuildLevel,
                               Done a_successHandler, Failed a_errorHandler);

 protected:
  void MakeGuildRequest(Done a_successHandler, Failed a_errorHandler) override;

 private:
  std::optional<std::string> m_description;
  std::optional<GuildRecruitmentStatus> m_recruiting;
  std::string m_bannerImageKey;
  std::optional<std::string> m_MotD;
  std::optional<int32_t> m_minJoinGuildLevel;
};

class UsurpGuildMasterQueuedRequest final : public QueuedGuildRequest {
  QORV_TYPE(UsurpGuildMasterQueuedRequest, QueuedGuildRequest)
 public:
  // a_secondaryCost is 0 unless the price is split between two resources.
  UsurpGuildMasterQueuedRequest(std::string a_guildID, int32_t a_primaryCost, int32_t a_secondaryCost,
                                Done a_successHandler, Failed a_errorHandler);

 protected:
  void MakeGuildRequest(Done a_successHandler, Failed a_errorHandler) override;

 private:
  int32_t m_primaryCost;
  int32_t m_secondaryCost;
  std::string m_guildID;
};

class ChangeGuildBannerQueuedRequest final : public QueuedGuildRequest {
  QORV_TYPE(ChangeGuildBannerQueuedRequest, QueuedGuildRequest)
 public:
  ChangeGuildBannerQueuedRequest(std::string a_bannerImageKey, Done a_successHandler, Failed a_errorHandler);

 protected:
  void MakeGuildRequest(Done a_successHandler, Failed a_errorHandler) override;

 private:
  std::string m_bannerImageKey;
};

}  // namespace qorv
