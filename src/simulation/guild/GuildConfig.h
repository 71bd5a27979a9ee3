// The rules of guilds: levels, prices, waiting times and the error texts for the player. The values come from the
// GuildSettings asset. QorvSimClient owns the GuildConfig.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/content/TemplateObject.h"
#include "foundation/time/DateTime.h"
#include "foundation/types/FieldAttributes.h"
#include "simulation/guild/GuildError.h"

namespace qorv {

class LocalizationText;
class ResourceData;

// Recipients of the notification about a guild event, and how it is sent. The values can be combined.
enum class GuildNotificationFlags : int32_t {
  SendChatToMembers = 1,
  SendChatToOfficers = 2,
  SendMailToMembers = 4,
  SendMailToOfficers = 8,
};
QORV_ENUM(GuildNotificationFlags)

// The asset with the values of GuildConfig.
class GuildSettings final : public TemplateObject {
  QORV_TYPE(GuildSettings, TemplateObject)
 public:
  // The text shown for an error code. If m_secondaryMatchKey is set, only errors with this GetErrorKey() match.
  class GuildErrorMessage final : public AutoPropertyBase {
    QORV_TYPE(GuildErrorMessage, AutoPropertyBase)
   public:
    GuildErrorMessage();
    explicit GuildErrorMessage(GuildErrorCode a_code, std::string a_secondaryMatchKey = "");
    ~GuildErrorMessage() override;
    bool MatchesError(const GuildError& a_error) const;

    GuildErrorCode m_errorCode = GuildErrorCode::Unknown;
    std::string m_secondaryMatchKey;
    Ref<LocalizationText> m_errorMessage;
  };
  using Flags = GuildNotificationFlags;
  static constexpr Flags c_chat{3};

  GuildSettings();
  ~GuildSettings() override;

  std::vector<Ref<GuildErrorMessage>> m_errorMessages;
  Ref<LocalizationText> m_defaultGuildErrorMessage;
  int32_t m_guildMasterUsurpTimeInDays = 30;
  int32_t m_tokenRequestDurationInHours = 8;
  int32_t m_tokenActionDelayInHours = 3;
  DayOfWeek m_weeklyDonateAmountResetDay = DayOfWeek::Monday;
  int32_t m_createGuildMinPlayerLevel = 5;
  Ref<ResourceData> m_createGuildResourceCost;
  Ref<ResourceData> m_usurpGuildMasterResourceCost;
  Ref<ResourceData> m_changeGuildBannerResourceCost;
  int32_t m_joinGuildMinPlayerLevel = 3;
  Flags m_addMemberNotificationFlags = c_chat;
  Flags m_removeMemberNotificationFlags = c_chat;
  Flags m_invitePlayerNotificationFlags = c_chat;
  Flags m_updateInviteNotificationFlags = c_chat;
  Flags m_requestMembershipNotificationFlags = c_chat;
  Flags m_updateRequestNotificationFlags = c_chat;
  Flags m_editMemberNotificationFlags = c_chat;
  Flags m_editGuildNotificationFlags = c_chat;
};

class GuildConfig final : public Object {
  QORV_TYPE(GuildConfig, Object)
 public:
  using NotificationFlags = GuildNotificationFlags;
  static constexpr int32_t GUILD_CONFIG_TID = 1689885876;
  static constexpr const char* c_guildLeaderboard = "GuildLeaderboard";

  static Ref<GuildConfig> Load();
  // Uses the default values of GuildSettings if a_settings is null.
  explicit GuildConfig(Ref<GuildSettings> a_settings = nullptr);
  ~GuildConfig() override;

  TimeSpan TokenRequestDuration() const { return TimeSpan::FromHours(m_settings->m_tokenRequestDurationInHours); }
  TimeSpan TokenActionDelay() const { return TimeSpan::FromHours(m_settings->m_tokenActionDelayInHours); }
  double GuildMasterUsurpTimeInMillis() const;  // absence after which a guild master can be replaced
  DayOfWeek WeeklyDonateAmountResetDay() const { return m_settings->m_weeklyDonateAmountResetDay; }
  int32_t CreateGuildMinPlayerLevel() const { return m_settings->m_createGuildMinPlayerLevel; }
  int32_t JoinGuildMinPlayerLevel() const { return m_settings->m_joinGuildMinPlayerLevel; }
  const ResourceData& CreateGuildResourceCost() const;
  const ResourceData& UsurpGuildMasterResourceCost() const;
  const ResourceData& ChangeGuildBannerResourceCost() const;

  NotificationFlags AddMemberNotificationFlags() const { return m_settings->m_addMemberNotificationFlags; }
  NotificationFlags RemoveMemberNotificationFlags() const { return m_settings->m_removeMemberNotificationFlags; }
  NotificationFlags InvitePlayerNotificationFlags() const { return m_settings->m_invitePlayerNotificationFlags; }
  NotificationFlags UpdateInviteNotificationFlags() const { return m_settings->m_updateInviteNotificationFlags; }
  NotificationFlags RequestMembershipNotificationFlags() const {
    return m_settings->m_requestMembershipNotificationFlags;
  }
  NotificationFlags UpdateRequestNotificationFlags() const { return m_settings->m_updateRequestNotificationFlags; }
  NotificationFlags EditMemberNotificationFlags() const { return m_settings->m_editMemberNotificationFlags; }
  NotificationFlags EditGuildNotificationFlags() const { return m_settings->m_editGuildNotificationFlags; }

  // Returns the text of the last matching message, or the default message if none matches. The default may be null.
  Ref<LocalizationText> GetLocalizationTextForError(const GuildError& a_error) const;
  Ref<LocalizationText> GetLocalizationTextForError(GuildErrorCode a_errorCode) const;
  const Ref<LocalizationText>& DefaultGuildErrorMessage() const { return m_settings->m_defaultGuildErrorMessage; }

 private:
  Ref<GuildSettings> m_settings;  // never null
};

// The flags as "True" or "False", the format that the guild service expects.
struct GuildConfigNotificationFlags_Extension {
  static std::string SendChatToMembers(GuildNotificationFlags a_flags);
  static std::string SendChatToOfficers(GuildNotificationFlags a_flags);
  static std::string SendMailToMembers(GuildNotificationFlags a_flags);
  static std::string SendMailToOfficers(GuildNotificationFlags a_flags);
};

}  // namespace qorv
