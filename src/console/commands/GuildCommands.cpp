/*
 * Turns console arguments into guild operations. They go to the guild manager, except for creating
 * a guild, changing the banner and usurping the master, which are queued as requests on
 * ServerActionManager. Lookups pass a callback that prints what arrives, so their output can
 * appear after the command has returned. The player's own guild and the time to the next update
 * are read and printed directly. Small helpers share the enum parsing, the printing and the calls
 * that differ only in a property or an action.
 */
#include "console/commands/GuildCommands.h"

#include <optional>

#include "console/CSR.h"
#include "console/commands/ConsoleGame.h"
#include "console/commands/DescribeCommand.h"
#include "foundation/text/Fill.h"
#include "foundation/text/Numbers.h"
#include "localisation/LocalizationText.h"
#include "net/ServerActionManager.h"
#include "services/guild/QorvGuildManager.h"
#include "services/guild/QueuedGuildRequest.h"
#include "simulation/economy/currency/ResourceCollection.h"
#include "simulation/guild/GuildConfig.h"
#include "simulation/guild/GuildError.h"

namespace qorv {

// The names passed to Parameter follow the order of the method's arguments, so a changed signature
// in the header needs the same change here.
QORV_DESCRIBE(GuildCommands) {
  Command(type, "CreateGuild", &Self::CreateGuild)
      .Parameter("a_name")
      .Parameter("a_description")
      .Parameter("a_MotD")
      .Parameter("a_minJoinGuildLevel");
  Command(type, "BrowseGuilds", &Self::BrowseGuilds).Parameter("a_page");
  Command(type, "GetGuildByName", &Self::GetGuildByName).Parameter("a_guildName");
  Command(type, "GetGuildByID", &Self::GetGuildByID).Parameter("a_guildID");
  Command(type, "GetPlayerGuild", &Self::GetPlayerGuild);
  Command(type, "AddGuildMember", &Self::AddGuildMember).Parameter("a_guildID").Parameter("a_playerID");
  Command(type, "RemoveGuildMember", &Self::RemoveGuildMember).Parameter("a_guildID").Parameter("a_playerID");
  Command(type, "SearchGuilds", &Self::SearchGuilds).Parameter("a_namePrefix");
  Command(type, "DeleteGuild", &Self::DeleteGuild).Parameter("a_guildID");
  Command(type, "SetGuildMessage", &Self::SetGuildMessage).Parameter("a_guildID").Parameter("a_message");
  Command(type, "SetGuildName", &Self::SetGuildName).Parameter("a_guildID").Parameter("a_name");
  Command(type, "SetGuildBannerImageKey", &Self::SetGuildBannerImageKey)
      .Parameter("a_guildID")
      .Parameter("a_bannerImageKey");
  Command(type, "SetGuildDescription", &Self::SetGuildDescription).Parameter("a_guildID").Parameter("a_description");
  Command(type, "SetGuildRecruitmentStatus", &Self::SetGuildRecruitmentStatus)
      .Parameter("a_guildID")
      .Parameter("a_recruiting");
  Command(type, "SetGuildScore", &Self::SetGuildScore).Parameter("a_guildID").Parameter("a_score");
  Command(type, "SetGuildMinLevel", &Self::SetGuildMinLevel).Parameter("a_guildID").Parameter("a_minLevel");
  Command(type, "SetGuildMemberRole", &Self::SetGuildMemberRole)
      .Parameter("a_guildID")
      .Parameter("a_playerID")
      .Parameter("a_role");
  Command(type, "ForceGuildMemberRole", &Self::ForceGuildMemberRole)
      .Parameter("a_guildID")
      .Parameter("a_playerID")
      .Parameter("a_role");
  Command(type, "UsurpGuildMaster", &Self::UsurpGuildMaster).Parameter("a_guildID");
  Command(type, "GetGuildInvites", &Self::GetGuildInvites).Parameter("a_guildID");
  Command(type, "GetPlayerGuildInvites", &Self::GetPlayerGuildInvites);
  // The player comes first here, while the other commands with both ids take the guild first.
  Command(type, "InvitePlayerToGuild", &Self::InvitePlayerToGuild).Parameter("a_playerID").Parameter("a_guildID");
  Command(type, "AcceptGuildInvite", &Self::AcceptGuildInvite).Parameter("a_guildID");
  Command(type, "RejectGuildInvite", &Self::RejectGuildInvite).Parameter("a_guildID");
  Command(type, "CancelGuildInvite", &Self::CancelGuildInvite).Parameter("a_guildID").Parameter("a_playerID");
  Command(type, "GetGuildMembershipRequests", &Self::GetGuildMembershipRequests).Parameter("a_guildID");
  Command(type, "GetPlayerGuildMembershipRequests", &Self::GetPlayerGuildMembershipRequests);
  Command(type, "RequestGuildMembership", &Self::RequestGuildMembership).Parameter("a_guildID");
  Command(type, "AcceptGuildMembershipRequest", &Self::AcceptGuildMembershipRequest)
      .Parameter("a_guildID")
      .Parameter("a_playerID");
  Command(type, "RejectGuildMembershipRequest", &Self::RejectGuildMembershipRequest)
      .Parameter("a_guildID")
      .Parameter("a_playerID");
  Command(type, "CancelGuildMembershipRequest", &Self::CancelGuildMembershipRequest).Parameter("a_guildID");
  Command(type, "LeaveGuild", &Self::LeaveGuild);
  Command(type, "ChangeGuildBanner", &Self::ChangeGuildBanner).Parameter("a_bannerImageKey");
  Command(type, "GetAvailableGuildBannerImages", &Self::GetAvailableGuildBannerImages);
  Command(type, "SecondsToNextGuildUpdate", &Self::SecondsToNextGuildUpdate);
  Command(type, "RemoveGuildMaster", &Self::RemoveGuildMaster);
}

using Text = GuildCommands::Text;

// Used where the player acts on their own invitation or request. The returned string is a
// temporary, which lives until the end of the calling expression, so it can be passed as a Text.
static std::string LocalPlayer() {
  return GuildManager::LocalPlayerHandleID();
}

// Accepts the exact name of an enum value, or any number.
template <class T>
static std::optional<T> Read(Text a_text) {
  // The name is tried before the number. "OPEN" is found as a member of GuildRecruitmentStatus,
  // "1" is not a name and goes through TryParse, and text that is neither gives nullopt. A number
  // is cast as it is, without a check that the enum has a member with that value.
  if (const EnumMember* member = TypeOf<T>().FindMember(a_text)) return static_cast<T>(member->value);
  int32_t number = 0;
  return TryParse(a_text, number) ? std::optional(static_cast<T>(number)) : std::nullopt;
}

// Passed by address as the callback of the lookups by name and by id. A null guild prints nothing.
static void PrintGuild(QorvGuildInfo* a_guild) {
  if (a_guild) CSR::Status(a_guild->ToString());
}
// Returns a callback that prints one line for each item, or a_absent if there are none.
template <class List>
static auto PrintEach(std::string a_absent = "") {
  // The message is moved into the callback, because the callback can run after the command and its
  // arguments are gone. The list type must be named by the caller, since it cannot be deduced from
  // a_absent.
  return [absent = std::move(a_absent)](const List& a_found) {
    for (const auto& found : a_found) CSR::Status(found->ToString());
    // An empty a_absent, which is the default, means that an empty list prints nothing.
    if (a_found.empty() && !absent.empty()) CSR::Status(absent);
  };
}

// --- Guilds ---

void GuildCommands::CreateGuild(Text a_name, Text a_description, Text a_MotD, int32_t a_minJoinGuildLevel) {
  // The returned manager is not used, as the request below goes through ServerActionManager. The
  // call is made only for what it does itself.
  ConsoleGame::Guilds();
  // Name and description are tested before anything is queued. The message of the day and the
  // minimum level are passed on as given.
  if (a_name.empty()) return CSR::Error("Cannot create a guild with an empty name");
  if (a_description.empty()) return CSR::Error("Cannot create a guild with an empty description");
  // The reason can be null, and then a general message is printed instead.
  const auto onError = [](const Ref<LocalizationText>& a_why) {
    CSR::Error(a_why ? a_why->Text() : "The guild could not be created");
  };
  // A guild created here starts with the banner "DefaultBanner" and open recruitment, which can be
  // changed later with ChangeGuildBanner and SetGuildRecruitmentStatus. Only the error callback is
  // set, so success prints nothing.
  Ref(ServerActionManager::Instance())
      ->EnqueueVTSRequest(New<CreateGuildQueuedRequest>(a_name, a_description, "DefaultBanner", a_MotD,
                                                        GuildRecruitmentStatus::OPEN, a_minJoinGuildLevel, nullptr,
                                                        onError));
}

void GuildCommands::BrowseGuilds(int32_t a_page) {
  // PrintEach gets no message here, so a page without guilds prints nothing.
  ConsoleGame::Guilds().BrowseGuilds(a_page, GuildManager::DEFAULT_PAGE_SIZE, GuildManager::MAX_GUILD_MEMBERS,
                                     std::nullopt, PrintEach<GuildManager::Guilds>(), nullptr);
}
// The guild manager reports an empty result as an error. This error can only be recognized by its text.
void GuildCommands::SearchGuilds(Text a_namePrefix) {
  // Text is a reference, but this capture makes a copy of the string, so the prefix is still valid
  // when the error arrives.
  const auto onError = [prefix = a_namePrefix](const Ref<LocalizationText>& a_why) {
    // Builds the same error that an empty search gives and lets the guild config translate it, to
    // have something to compare a_why with.
    GuildError nothingFound(GuildErrorCode::SearchFail);
    nothingFound.AddParam("namePrefix", prefix);
    const Ref<LocalizationText> text = ConsoleGame::Guilds().GetGuildConfig().GetLocalizationTextForError(nothingFound);
    // The section keys are compared and not the finished texts. Both pointers are tested first,
    // since either can be null.
    const bool isEmpty = a_why && text && a_why->SectionKey() == text->SectionKey();
    // Other errors print nothing, so they are not mistaken for an empty result.
    if (isEmpty) CSR::Status("Failed to find guilds with name prefix: " + prefix);
  };
  ConsoleGame::Guilds().SearchGuilds(a_namePrefix, PrintEach<GuildManager::Guilds>(), onError);
}
void GuildCommands::GetGuildByName(Text a_guildName) {
  ConsoleGame::Guilds().GetGuildByName(a_guildName, &PrintGuild, nullptr);
}
void GuildCommands::GetGuildByID(Text a_guildID) {
  ConsoleGame::Guilds().GetGuildByID(a_guildID, &PrintGuild, nullptr);
}
void GuildCommands::GetPlayerGuild() {
  // Reads the guild information that is already loaded, so the answer is printed at once and no
  // callback is needed.
  const QorvGuildInfo* guild = ConsoleGame::Guilds().LocalGuildInfo();
  CSR::Status(guild ? guild->ToString() : "Player not a member of any guild!");
}

void GuildCommands::DeleteGuild(Text a_guildID) {
  ConsoleGame::Guilds().DeleteGuild(a_guildID, nullptr, nullptr);
}

// Sends a map with a single property, so the other properties of the guild are not part of the
// edit. Values are always text, which is why the callers convert numbers: a score of 500 is sent
// as "score" with "500". The property names are keys of the guild service and must match it
// exactly.
static void Edit(Text a_guildID, const char* a_property, Text a_value) {
  ConsoleGame::Guilds().CSREditGuild(a_guildID, {{a_property, a_value}}, nullptr, nullptr);
}
void GuildCommands::SetGuildMessage(Text a_guildID, Text a_message) {
  Edit(a_guildID, "message", a_message);
}
void GuildCommands::SetGuildName(Text a_guildID, Text a_name) {
  Edit(a_guildID, "name", a_name);
}
void GuildCommands::SetGuildBannerImageKey(Text a_guildID, Text a_bannerImageKey) {
  Edit(a_guildID, "bannerImageKey", a_bannerImageKey);
}
void GuildCommands::SetGuildDescription(Text a_guildID, Text a_description) {
  Edit(a_guildID, "description", a_description);
}
void GuildCommands::SetGuildScore(Text a_guildID, int32_t a_score) {
  Edit(a_guildID, "score", qorv::ToText(a_score));
}
void GuildCommands::SetGuildMinLevel(Text a_guildID, int32_t a_minLevel) {
  Edit(a_guildID, "minLevel", qorv::ToText(a_minLevel));
}
// Does not use Edit, because the manager has its own method that takes the enum value. Text that
// Read cannot interpret is reported and nothing is sent.
void GuildCommands::SetGuildRecruitmentStatus(Text a_guildID, Text a_recruiting) {
  const auto status = Read<GuildRecruitmentStatus>(a_recruiting);
  if (!status) return CSR::Error("Invalid RecruitmentStatus: " + a_recruiting);
  ConsoleGame::Guilds().SetGuildRecruitmentStatus(a_guildID, *status);
}

// Takes no guild id, unlike SetGuildBannerImageKey, which edits the guild with the given id.
void GuildCommands::ChangeGuildBanner(Text a_bannerImageKey) {
  // As in CreateGuild, the result is not used and the request goes through ServerActionManager.
  ConsoleGame::Guilds();
  Ref(ServerActionManager::Instance())
      ->EnqueueVTSRequest(New<ChangeGuildBannerQueuedRequest>(a_bannerImageKey, nullptr, nullptr));
}
void GuildCommands::GetAvailableGuildBannerImages() {
  ConsoleGame::Guilds().GetAvailableBannerImages(true, [](const GuildManager::BannerImages& a_banners) {
    // The printed key, not the URL, is what the banner commands take as a_bannerImageKey.
    for (const auto& [key, url] : a_banners) CSR::Status(Fill("BANNER Key: {0} URL: {1}", key, url));
  });
}
void GuildCommands::SecondsToNextGuildUpdate() {
  CSR::Status("Seconds to next Guild Update: " + qorv::ToText(ConsoleGame::Guilds().SecondsToNextGuildUpdate()));
}

// --- Members ---

void GuildCommands::AddGuildMember(Text a_guildID, Text a_playerID) {
  // A player added this way always gets the role MEMBER. SetGuildMemberRole or
  // ForceGuildMemberRole can give another role afterwards.
  ConsoleGame::Guilds().AddGuildMember(a_guildID, a_playerID, false, GuildMemberRole::MEMBER, nullptr, nullptr);
}
void GuildCommands::RemoveGuildMember(Text a_guildID, Text a_playerID) {
  ConsoleGame::Guilds().RemoveGuildMember(a_guildID, a_playerID, nullptr, nullptr, false, false);
}
void GuildCommands::SetGuildMemberRole(Text a_guildID, Text a_playerID, Text a_role) {
  // Read accepts the name of a role or its number. For any other text the role stays empty and no
  // request is made.
  const auto role = Read<GuildMemberRole>(a_role);
  if (role) ConsoleGame::Guilds().SetGuildMemberRole(a_guildID, a_playerID, *role, nullptr, nullptr);
}
void GuildCommands::ForceGuildMemberRole(Text a_guildID, Text a_playerID, Text a_role) {
  const auto role = Read<GuildMemberRole>(a_role);
  // Reads the role in the same way as SetGuildMemberRole, but writes it through EditGuildMember,
  // the general edit of a member.
  if (role) ConsoleGame::Guilds().EditGuildMember(a_guildID, a_playerID, *role, false, nullptr, nullptr);
}
void GuildCommands::UsurpGuildMaster(Text a_guildID) {
  // The price comes from the guild config when the command runs and is sent along with the
  // request, so it cannot be chosen on the console.
  const int32_t cost = ConsoleGame::Guilds().GetGuildConfig().UsurpGuildMasterResourceCost().Amount();
  Ref(ServerActionManager::Instance())
      ->EnqueueVTSRequest(New<UsurpGuildMasterQueuedRequest>(a_guildID, cost, 0, nullptr, nullptr));
}
void GuildCommands::RemoveGuildMaster() {
  ConsoleGame::Guilds().RemoveGuildMaster();
}
void GuildCommands::LeaveGuild() {
  ConsoleGame::Guilds().LeaveGuild(nullptr, nullptr);
}

// --- Invitations and membership requests ---

using Action = GuildMembershipAction;

void GuildCommands::GetGuildInvites(Text a_guildID) {
  // The message is built with the guild id right away, because the callback later receives only
  // the list.
  ConsoleGame::Guilds().GetGuildInvites(
      a_guildID, PrintEach<GuildManager::PendingJoins>(Fill("Guild: {0} has no pending invites!", a_guildID)), nullptr);
}
void GuildCommands::GetPlayerGuildInvites() {
  ConsoleGame::Guilds().GetPlayerInvites(PrintEach<GuildManager::Guilds>("Player has no pending invites!"), nullptr);
}
void GuildCommands::InvitePlayerToGuild(Text a_playerID, Text a_guildID) {
  // The manager takes the guild first and the command takes the player first. Both are strings, so
  // the compiler would not notice if they were swapped.
  ConsoleGame::Guilds().InvitePlayer(a_guildID, a_playerID, nullptr);
}
// Shared by the three answers to an invitation. The role MEMBER is passed with every action, also
// when the invitation is rejected or cancelled.
static void UpdateInvite(Text a_guildID, Text a_playerID, Action a_action) {
  ConsoleGame::Guilds().UpdateInvite(a_guildID, a_playerID, a_action, GuildMemberRole::MEMBER, nullptr);
}
// Accepting and rejecting are done by the invited player, so the local player's id is filled in.
void GuildCommands::AcceptGuildInvite(Text a_guildID) {
  UpdateInvite(a_guildID, LocalPlayer(), Action::ACCEPT);
}
void GuildCommands::RejectGuildInvite(Text a_guildID) {
  UpdateInvite(a_guildID, LocalPlayer(), Action::REJECT);
}
// Cancelling is done from the guild's side, so the invited player must be named.
void GuildCommands::CancelGuildInvite(Text a_guildID, Text a_playerID) {
  UpdateInvite(a_guildID, a_playerID, Action::CANCEL);
}

void GuildCommands::GetGuildMembershipRequests(Text a_guildID) {
  // Invitations and requests both arrive as PendingJoins, so only this message tells the two empty
  // results apart.
  const std::string absent = Fill("Guild: {0} has no pending membership requests!", a_guildID);
  ConsoleGame::Guilds().GetGuildMembershipRequests(a_guildID, PrintEach<GuildManager::PendingJoins>(absent), nullptr);
}
void GuildCommands::GetPlayerGuildMembershipRequests() {
  ConsoleGame::Guilds().GetPlayerGuildMembershipRequests(
      PrintEach<GuildManager::Guilds>("Player has no pending guild membership requests!"), nullptr);
}
void GuildCommands::RequestGuildMembership(Text a_guildID) {
  ConsoleGame::Guilds().RequestMembership(a_guildID, nullptr, nullptr);
}
// The counterpart of UpdateInvite for requests, with the sides reversed: the guild accepts or
// rejects and the player cancels.
static void UpdateRequest(Text a_guildID, Text a_playerID, Action a_action) {
  ConsoleGame::Guilds().UpdateMembershipRequest(a_guildID, a_playerID, a_action, GuildMemberRole::MEMBER, nullptr,
                                                nullptr);
}
// The guild decides here, so a_playerID names the player who asked to join.
void GuildCommands::AcceptGuildMembershipRequest(Text a_guildID, Text a_playerID) {
  UpdateRequest(a_guildID, a_playerID, Action::ACCEPT);
}
void GuildCommands::RejectGuildMembershipRequest(Text a_guildID, Text a_playerID) {
  UpdateRequest(a_guildID, a_playerID, Action::REJECT);
}
// Only the player's own request can be cancelled, so there is no player parameter.
void GuildCommands::CancelGuildMembershipRequest(Text a_guildID) {
  UpdateRequest(a_guildID, LocalPlayer(), Action::CANCEL);
}

}  // namespace qorv
