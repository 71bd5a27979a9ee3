#include "simulation/guild/GuildConfig.h"

#include "assets/AssetCacher.h"
#include "foundation/types/Describe.h"
#include "foundation/types/Enum.h"
#include "localisation/LocalizationText.h"
#include "simulation/economy/currency/ResourceCollection.h"
#include "simulation/world/events/EventSelectors.h"

namespace qorv {

QORV_DESCRIBE_ENUM(GuildNotificationFlags) {
  QORV_MEMBERS(GuildNotificationFlags, SendChatToMembers, SendChatToOfficers, SendMailToMembers, SendMailToOfficers);
}
QORV_DESCRIBE(GuildSettings) {
  QORV_FIELDS(m_errorMessages, m_defaultGuildErrorMessage, m_guildMasterUsurpTimeInDays, m_tokenRequestDurationInHours,
              m_tokenActionDelayInHours, m_weeklyDonateAmountResetDay, m_createGuildMinPlayerLevel,
              m_createGuildResourceCost, m_usurpGuildMasterResourceCost, m_changeGuildBannerResourceCost,
              m_joinGuildMinPlayerLevel, m_addMemberNotificationFlags, m_removeMemberNotificationFlags,
              m_invitePlayerNotificationFlags, m_updateInviteNotificationFlags, m_requestMembershipNotificationFlags,
              m_updateRequestNotificationFlags, m_editMemberNotificationFlags, m_editGuildNotificationFlags);
}
QORV_DESCRIBE(GuildSettings::GuildErrorMessage) {
  QORV_FIELDS(m_errorCode, m_secondaryMatchKey, m_errorMessage);
}
QORV_DESCRIBE(GuildConfig) {
  QORV_FIELDS(m_settings);
}

GuildSettings::GuildSettings()
    : m_createGuildResourceCost(New<ResourceData>(Enums::RTYPE::GOLD, 500)),
      m_usurpGuildMasterResourceCost(New<ResourceData>(Enums::RTYPE::TP, 10)),
      m_changeGuildBannerResourceCost(New<ResourceData>(Enums::RTYPE::NONE, 0)) {}
GuildSettings::~GuildSettings() = default;

GuildSettings::GuildErrorMessage::GuildErrorMessage() = default;
GuildSettings::GuildErrorMessage::~GuildErrorMessage() = default;
GuildSettings::GuildErrorMessage::GuildErrorMessage(GuildErrorCode a_code, std::string a_secondaryMatchKey)
    : m_errorCode(a_code), m_secondaryMatchKey(std::move(a_secondaryMatchKey)) {
  const std::string code = EnumTable::Describe(TypeOf<GuildErrorCode>(), int64_t(a_code));
  m_errorMessage = New<LocalizationText>("GuildError", m_secondaryMatchKey.empty() ? code : m_secondaryMatchKey);
}

bool GuildSettings::GuildErrorMessage::MatchesError(const GuildError& a_error) const {
  return m_errorCode == a_error.ErrorCode &&
         (m_secondaryMatchKey.empty() || m_secondaryMatchKey == a_error.GetErrorKey());
}

// --- GuildConfig ---

Ref<GuildConfig> GuildConfig::Load() {
  return New<GuildConfig>(AssetCacher::Get().CacheAsset<GuildSettings>(GUILD_CONFIG_TID));
}

GuildConfig::GuildConfig(Ref<GuildSettings> a_settings)
    : m_settings(a_settings ? std::move(a_settings) : New<GuildSettings>()) {}
GuildConfig::~GuildConfig() = default;

const ResourceData& GuildConfig::CreateGuildResourceCost() const {
  return *m_settings->m_createGuildResourceCost;
}
const ResourceData& GuildConfig::UsurpGuildMasterResourceCost() const {
  return *m_settings->m_usurpGuildMasterResourceCost;
}
const ResourceData& GuildConfig::ChangeGuildBannerResourceCost() const {
  return *m_settings->m_changeGuildBannerResourceCost;
}
double GuildConfig::GuildMasterUsurpTimeInMillis() const {
  return TimeSpan::FromDays(m_settings->m_guildMasterUsurpTimeInDays).TotalMilliseconds();
}

Ref<LocalizationText> GuildConfig::GetLocalizationTextForError(const GuildError& a_error) const {
  Ref<LocalizationText> text = m_settings->m_defaultGuildErrorMessage;
  for (const Ref<GuildSettings::GuildErrorMessage>& message : m_settings->m_errorMessages) {
    if (message && message->MatchesError(a_error)) text = message->m_errorMessage;
  }
  return text;
}
Ref<LocalizationText> GuildConfig::GetLocalizationTextForError(GuildErrorCode a_errorCode) const {
  return GetLocalizationTextForError(*New<GuildError>(a_errorCode));
}

// --- Notification flags ---

static std::string Has(GuildNotificationFlags a_flags, GuildNotificationFlags a_flag) {
  return (int32_t(a_flags) & int32_t(a_flag)) != 0 ? "True" : "False";
}
std::string GuildConfigNotificationFlags_Extension::SendChatToMembers(GuildNotificationFlags a_flags) {
  return Has(a_flags, GuildNotificationFlags::SendChatToMembers);
}
std::string GuildConfigNotificationFlags_Extension::SendChatToOfficers(GuildNotificationFlags a_flags) {
  return Has(a_flags, GuildNotificationFlags::SendChatToOfficers);
}
std::string GuildConfigNotificationFlags_Extension::SendMailToMembers(GuildNotificationFlags a_flags) {
  return Has(a_flags, GuildNotificationFlags::SendMailToMembers);
}
std::string GuildConfigNotificationFlags_Extension::SendMailToOfficers(GuildNotificationFlags a_flags) {
  return Has(a_flags, GuildNotificationFlags::SendMailToOfficers);
}

}  // namespace qorv
