#include "services/guild/QueuedGuildRequest.h"

#include <stdexcept>

#include "engine/routines/Routine.h"
#include "foundation/logging/Guarded.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "services/guild/GuildMessages.h"
#include "services/guild/QorvGuildManager.h"
#include "simulation/guild/GuildConfig.h"

namespace qorv {

QORV_DESCRIBE(QueuedGuildRequest) {}
QORV_DESCRIBE(CreateGuildQueuedRequest) {}
QORV_DESCRIBE(MasterEditGuildQueuedRequest) {}
QORV_DESCRIBE(UsurpGuildMasterQueuedRequest) {}
QORV_DESCRIBE(ChangeGuildBannerQueuedRequest) {}

static QorvGuildManager& Guilds() {
  return *QorvGuildManager::Instance();
}

// --- QueuedGuildRequest ---

QueuedGuildRequest::QueuedGuildRequest(const char* a_method, Done a_successHandler, Failed a_errorHandler)
    : VTSRequest(std::string("QorvGuildAPI/") + a_method, {}, nullptr, {}),
      m_successHandler(std::move(a_successHandler)),
      m_errorHandler(std::move(a_errorHandler)) {}
QueuedGuildRequest::~QueuedGuildRequest() = default;

Routine QueuedGuildRequest::Process() {
  const Ref<QueuedGuildRequest> self(this);
  MakeGuildRequest([self] { self->Succeed(); }, [self](const Ref<LocalizationText>& a_why) { self->Fail(a_why); });
  co_await While([this] { return !m_receivedResponse; });
  OnSuccess(nullptr);  // marks the request as done; the callbacks have already been called
}

void QueuedGuildRequest::Succeed() {
  if (std::exchange(m_receivedResponse, true)) return;
  if (m_successHandler) Guarded(this, "the callback of a guild request", m_successHandler);
}
void QueuedGuildRequest::Fail(const Ref<LocalizationText>& a_why) {
  if (std::exchange(m_receivedResponse, true)) return;
  if (m_errorHandler) Guarded(this, "the callback for a failed guild request", [&] { m_errorHandler(a_why); });
}
bool QueuedGuildRequest::OnFail() {
  Fail(Guilds().GetGuildConfig().DefaultGuildErrorMessage());
  return true;
}

// --- CreateGuildQueuedRequest ---

CreateGuildQueuedRequest::CreateGuildQueuedRequest(std::string a_name, std::string a_description,
                                                   std::string a_bannerImage, std::string a_MotD,
                                                   GuildRecruitmentStatus a_recruiting,
                                                   std::optional<int32_t> a_minJoinGuildLevel, Done a_successHandler,
                                                   Failed a_errorHandler)
    : QueuedGuildRequest("CreateGuild", std::move(a_successHandler), std::move(a_errorHandler)),
      m_name(std::move(a_name)),
      m_description(std::move(a_description)),
      m_bannerImage(std::move(a_bannerImage)),
      m_MotD(std::move(a_MotD)),
      m_recruting(a_recruiting),
      m_minJoinGuildLevel(a_minJoinGuildLevel) {
  if (m_name.empty()) throw std::invalid_argument("Cannot create guild with an empty name");
  if (m_description.empty()) throw std::invalid_argument("Cannot create guild with an empty description");
  if (m_bannerImage.empty()) m_bannerImage = CreateGuildMessage::DEFAULT_BANNER_IMAGE_KEY;
}
void CreateGuildQueuedRequest::MakeGuildRequest(Done a_successHandler, Failed a_errorHandler) {
  Guilds().CreateGuild(m_name, m_description, m_bannerImage, m_MotD, m_recruting, m_minJoinGuildLevel,
                       std::move(a_successHandler), std::move(a_errorHandler));
}

// --- Editing guilds, replacing the guild master ---

MasterEditGuildQueuedRequest::MasterEditGuildQueuedRequest(std::optional<std::string> a_description,
                                                           std::optional<GuildRecruitmentStatus> a_recruiting,
                                                           std::string a_bannerImageKey,
                                                           std::optional<std::string> a_MotD,
                                                           std::optional<int32_t> a_minJoinGuildLevel,
                                                           Done a_successHandler, Failed a_errorHandler)
    : QueuedGuildRequest("MasterEditGuild", std::move(a_successHandler), std::move(a_errorHandler)),
      m_description(std::move(a_description)),
      m_recruiting(a_recruiting),
      m_bannerImageKey(std::move(a_bannerImageKey)),
      m_MotD(std::move(a_MotD)),
      m_minJoinGuildLevel(a_minJoinGuildLevel) {}
void MasterEditGuildQueuedRequest::MakeGuildRequest(Done a_successHandler, Failed a_errorHandler) {
  Guilds().MasterEditGuild(m_description, m_recruiting, m_bannerImageKey, m_MotD, m_minJoinGuildLevel,
                           std::move(a_successHandler), std::move(a_errorHandler));
}

UsurpGuildMasterQueuedRequest::UsurpGuildMasterQueuedRequest(std::string a_guildID, int32_t a_primaryCost,
                                                             int32_t a_secondaryCost, Done a_successHandler,
                                                             Failed a_errorHandler)
    : QueuedGuildRequest("UsurpGuildMaster", std::move(a_successHandler), std::move(a_errorHandler)),
      m_primaryCost(a_primaryCost),
      m_secondaryCost(a_secondaryCost),
      m_guildID(std::move(a_guildID)) {}
void UsurpGuildMasterQueuedRequest::MakeGuildRequest(Done a_successHandler, Failed a_errorHandler) {
  Guilds().UsurpGuildMaster(m_guildID, m_primaryCost, m_secondaryCost, std::move(a_successHandler),
                            std::move(a_errorHandler));
}

ChangeGuildBannerQueuedRequest::ChangeGuildBannerQueuedRequest(std::string a_bannerImageKey, Done a_successHandler,
                                                               Failed a_errorHandler)
    : QueuedGuildRequest("ChangeGuildBanner", std::move(a_successHandler), std::move(a_errorHandler)),
      m_bannerImageKey(std::move(a_bannerImageKey)) {}
void ChangeGuildBannerQueuedRequest::MakeGuildRequest(Done a_successHandler, Failed a_errorHandler) {
  Guilds().ChangeGuildBanner(m_bannerImageKey, std::move(a_successHandler), std::move(a_errorHandler));
}

}  // namespace qorv
