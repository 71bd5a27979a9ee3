// The rules of guilds: levels, prices and times, and what the player is told when something does not work. They are set
// in the content; the client root holds them.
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

// Who is told of what happens in a guild.
enum class GuildNotificationFlags : int32_t {
  SendChatToMembers = 1,
  SendChatToOfficers = 2,
  SendMailToMembers = 4,
  SendMailToOfficers = 8,
};
QORV_ENUM(GuildNotificationFlags)

// The authored asset.
class GuildSettings final : public TemplateObject {
  QORV_TYPE(GuildSettings, TemplateObject)
 public:
  // The text for an error, or only for those of its code that have this key.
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
  // Without settings: as new ones are.
  explicit GuildConfig(Ref<GuildSettings> a_settings = nullptr);
  ~GuildConfig() override;

  TimeSpan TokenRequestDuration() const { return TimeSpan::FromHours(m_settings->m_tokenRequestDurationInHours); }
  TimeSpan TokenActionDelay() const {
    return TimeSpan::FromHours(m_settings->m_tokenActionDelayInHours);
  }                                             // after joining
  double GuildMasterUsurpTimeInMillis() const;  // so long must he have been away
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

  // The last message that fits the error; the default one when none does, which may be missing.
  Ref<LocalizationText> GetLocalizationTextForError(const GuildError& a_error) const;
  Ref<LocalizationText> GetLocalizationTextForError(GuildErrorCode a_errorCode) const;
  const Ref<LocalizationText>& DefaultGuildErrorMessage() const { return m_settings->m_defaultGuildErrorMessage; }

 private:
  Ref<GuildSettings> m_settings;  // never none
};

// As the guild service reads them: "True" or "False".
struct GuildConfigNotificationFlags_Extension {
  static std::string SendChatToMembers(GuildNotificationFlags a_flags);
  static std::string SendChatToOfficers(GuildNotificationFlags a_flags);
  static std::string SendMailToMembers(GuildNotificationFlags a_flags);
  static std::string SendMailToOfficers(GuildNotificationFlags a_flags);
};

}  // namespace qorv
