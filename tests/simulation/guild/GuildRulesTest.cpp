#include <gtest/gtest.h>

#include "foundation/json/JsonRecords.h"
#include "foundation/types/Enum.h"
#include "localisation/LocalizationText.h"
#include "serialization/json/SerializerBridge.h"
#include "simulation/economy/currency/ResourceCollection.h"
#include "simulation/game/SyncedTimer.h"
#include "simulation/guild/GuildConfig.h"
#include "simulation/guild/GuildConfigHelper.h"
#include "simulation/guild/GuildSafe.h"
#include "simulation/guild/GuildSafeManager.h"
#include "simulation/guild/GuildTransactionRevert.h"
#include "simulation/guild/PlayerGuildData.h"
#include "simulation/guild/TokenDonations.h"
#include "simulation/guild/TokenGiftingManager.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/PlayerRecords.h"
#include "tests/simulation/economy/TestEconomy.h"

namespace qorv {
namespace {

using enum GuildErrorCode;

// --- GuildError ---

TEST(GuildErrors, ErrorKeyDependsOnCodeAndParameters) {
  const struct {
    GuildErrorCode code;
    GuildError::Parameters parameters;
    const char* key;
  } cases[] = {
      {Unknown, {}, "GenericUnknown"},
      {Unknown, {{"status", "7"}}, "UnknownVORSK"},
      {TransactionFail, {{"reason", "FailedRequirementsCheck"}, {"expected_level", "5"}}, "FailedLevelRequirement"},
      {TransactionFail, {{"reason", "FailedRequirementsCheck"}}, ""},
      {TransactionFail, {{"reason", "InsufficentFunds"}}, "InsufficentFunds"},
      {TransactionFail, {{"reason", "something"}}, ""},
      {InvalidGuildName, {{"reason", "word"}}, "InvalidGuildName"},
      {InvalidGuildName, {{"reason", ""}}, "InvalidGuildName_NoReason"},
      {InvalidGuildMotD, {}, "InvalidGuildMotD_NoReason"},
      {NoInvites, {{"guild", "G"}}, "NoGuildInvites"},
      {NoRequests, {}, "NoPlayerRequests"},
      {GuildFull, {{"guild", "G"}}, ""},
  };
  for (const auto& [code, parameters, key] : cases) {
    const auto error = New<GuildError>(code);
    error->AppendParams(parameters);
    EXPECT_EQ(error->GetErrorKey(), key) << error->ToString();
  }
  EXPECT_EQ(int32_t(GuildServiceDisabled), 36);
  EXPECT_EQ(int32_t(QORV_FailedToLoadGuildData), 1017);
}

TEST(GuildErrors, DeserializesErrorAndKeepsFirstParameter) {
  const Ref<GuildError> error{
      SerializerBridge::FromJson(
          R"({"Obj":{"$type":"Core.Common.GuildError, QVClient","ErrorCode":1,"m_params":{"reason":"InvalidData"}}})")
          .GetObject<GuildError>()};
  ASSERT_TRUE(error);
  error->AddParam("reason", "InsufficentFunds");  // ignored: "reason" is already set
  EXPECT_EQ(error->ToString(), "\nGuildError\nCode: TransactionFail\nParams\n\treason: InvalidData");
}

TEST(GuildErrors, ReturnsLastMatchingErrorText) {
  const auto settings = New<GuildSettings>();
  const auto general = New<GuildSettings::GuildErrorMessage>(TransactionFail);
  const auto level = New<GuildSettings::GuildErrorMessage>(TransactionFail, "FailedLevelRequirement");
  settings->m_defaultGuildErrorMessage = New<LocalizationText>("GuildError", "Default");
  const auto config = New<GuildConfig>(settings);
  const auto error = New<GuildError>(TransactionFail);
  error->AppendParams({{"reason", "FailedRequirementsCheck"}, {"expected_level", "5"}});
  const auto shown = [&] { return config->GetLocalizationTextForError(*error)->SectionKey(); };
  EXPECT_EQ(shown(), "GuildError_Default");
  settings->m_errorMessages = {general, level};
  EXPECT_EQ(shown(), "GuildError_FailedLevelRequirement");
  settings->m_errorMessages = {level, general};
  EXPECT_EQ(shown(), "GuildError_TransactionFail");
}

// --- Assets ---

TEST(GuildContent, EveryErrorCodeHasText) {
  Content::SetFolder("content");
  const auto settings = Content::Load<GuildSettings>("Settings/Guilds");
  ASSERT_TRUE(settings);
  const auto config = New<GuildConfig>(settings);
  for (const GuildErrorCode code : Enum<GuildErrorCode>::Values()) {
    EXPECT_NE(config->GetLocalizationTextForError(code), config->DefaultGuildErrorMessage()) << int32_t(code);
  }
  EXPECT_EQ(config->CreateGuildResourceCost().Amount(), 500);
  EXPECT_EQ(config->GuildMasterUsurpTimeInMillis(), 30 * 86'400'000.0);
  const auto gifts = New<TokenGiftingManager>();
  EXPECT_GT(gifts->GetRequestLimit(10, Enums::RARITY::RARE), gifts->GetDonationLimit(10, Enums::RARITY::RARE));
  EXPECT_EQ(gifts->GetRequestLimit(0, Enums::RARITY::EPIC), 0);
  for (int32_t rank = 0; rank <= 10; ++rank) {  // the request screen shows one number for both rarities
    EXPECT_EQ(gifts->GetRequestLimit(rank, Enums::RARITY::STARTER),
              gifts->GetRequestLimit(rank, Enums::RARITY::COMMON));
  }
  EXPECT_GT(gifts->GetWeightedDailyLimit(Enums::RARITY::LEGENDARY, 1), 1);
  EXPECT_EQ(New<GuildSafeManager>()->GetGuildSafeMaxTier(), 4);
}

// --- GuildSafe ---

struct GuildSafeTest : testing::Test {
  GuildSafeTest() {
    tiers->Manifest = New<GuildSafeManager::GuildSafeManifest>();
    for (const int32_t stars : {10, 25, 50}) {
      const auto tier = New<GuildSafeTier>();
      tier->m_tier = static_cast<int32_t>(tiers->Manifest->GuildSafes.size()) + 1;
      tier->m_breakpoint = stars;
      tier->m_safeID = stars;
      economy.Safe(stars, 0, 0);
      tiers->Manifest->GuildSafes.push_back(tier);
    }
    tiers->Manifest->OnPostLoad();
  }
  ~GuildSafeTest() override { TimeUtility::s_resetTimeHourOffset = 0; }

  void SetNow(const DateTime& a_now) {
    economy.clock.SetUtc(a_now);
    economy.SetServerTime();
    TimeUtility::s_resetTimeHourOffset = 8;
  }

  TestEconomy economy;
  Ref<GuildSafeManager> tiers = New<GuildSafeManager>();
  Ref<GuildSafe> safe = New<GuildSafe>();
};

TEST_F(GuildSafeTest, StarsDetermineTier) {
  int32_t told = 0;
  GuildSafe::OnStarsAdded.Add(nullptr, [&](int32_t a_stars) { told += a_stars; });
  safe->AddStars(9, "me");
  EXPECT_EQ(safe->GetTier(), 0);
  EXPECT_EQ(safe->GetGuildSafeTemplate(), nullptr);
  EXPECT_EQ(safe->GetCurrentGuildSafeTemplate()->TemplateID, 10);
  EXPECT_EQ(safe->GetStarsForCurrentTier(), 10);
  EXPECT_EQ(safe->GetStarsForNextTier(), 10);
  EXPECT_TRUE(safe->IsSafeCloseToNextTier(1, 1));
  EXPECT_FALSE(safe->IsSafeCloseToNextTier(0.95f, 0));

  safe->AddStars(16, "me");
  EXPECT_EQ(safe->GetTier(), 2);
  EXPECT_EQ(safe->GetStarsForNextTier(), 50);
  EXPECT_EQ(safe->GetNextGuildSafeTemplate()->TemplateID, 50);
  EXPECT_EQ(safe->GetNextNextTierAmountsTemplate(0), nullptr);
  EXPECT_EQ(safe->GetContribution("me"), 25);

  safe->AddStars(35, "you");
  EXPECT_EQ(safe->GetTier(), 3);
  EXPECT_EQ(safe->GetStarsForNextTier(), -1);
  EXPECT_FALSE(safe->IsSafeCloseToNextTier(0, 100));
  EXPECT_EQ(told, 60);

  safe->ExcludePlayer("late");
  safe->AddStars(5, "late");
  safe->ChangeToInActive(2, DayOfWeek::Saturday);
  safe->AddStars(5, "me");
  EXPECT_EQ(safe->StarsEarned(), 60);
  EXPECT_FALSE(safe->HasParticipated("late"));

  tiers->Manifest->GuildSafes.clear();
  EXPECT_EQ(safe->GetMaxTier(), 0);
  EXPECT_EQ(safe->GetTier(), 0);
}

TEST_F(GuildSafeTest, ChangesStateOnStartDayAtResetHour) {
  using enum DayOfWeek;
  const DateTime monday(2020, 1, 13, DateTimeKind::Utc);
  safe->ChangeToInActive(2, Saturday);
  SetNow(monday + TimeSpan::FromHours(3));  // the game day is still Sunday
  safe->ChangeState(Monday, Saturday);
  EXPECT_EQ(safe->State(), GuildSafe::TimerState::ACTIVE);
  EXPECT_EQ(safe->StartTime(), monday - TimeSpan::FromDays(7) + TimeSpan::FromHours(8));
  EXPECT_TRUE(safe->IsComplete());
  safe->ChangeState(Monday, Saturday);
  EXPECT_EQ(safe->State(), GuildSafe::TimerState::INACTIVE);
  EXPECT_EQ(safe->EndTime(), monday + TimeSpan::FromHours(8));

  EXPECT_EQ(GuildSafe::GetNewState(Monday, Saturday), GuildSafe::TimerState::ACTIVE);  // uses the calendar day
  EXPECT_EQ(GuildSafe::GetNewState(Saturday, Monday), GuildSafe::TimerState::INACTIVE);
  SetNow(monday - TimeSpan::FromDays(1));
  EXPECT_EQ(GuildSafe::GetNewState(Monday, Saturday), GuildSafe::TimerState::INACTIVE);
  EXPECT_EQ(GuildSafe::GetNewState(Saturday, Monday), GuildSafe::TimerState::ACTIVE);
}

TEST_F(GuildSafeTest, MemberOpensSafeOnceBeforeItExpires) {
  EXPECT_EQ(PlayerGuildSafe::GetPlayerGuildSafe(9, 0, economy.clock.Utc(), 48), nullptr);
  const auto own = PlayerGuildSafe::GetPlayerGuildSafe(30, 0, economy.clock.Utc(), 48);
  EXPECT_EQ(own->Tier(), 2);
  EXPECT_EQ(own->SafeID(), 25);
  own->GetRewards(nullptr);
  own->GetRewards(nullptr);
  EXPECT_EQ(ServerActionManager::Get().WaitingActions().size(), 1U);
  EXPECT_TRUE(own->CanBeOpened());
  economy.Wait(TimeSpan::FromHours(48));
  EXPECT_TRUE(own->HasCrateData());
  EXPECT_FALSE(own->CanBeOpened());
}

// --- Token requests ---

struct TokenTest : testing::Test {
  TokenTest() {
    economy.player->Town->AllCitizens = {New<CitizenData>(TestEconomy::c_unit, 1)};
    economy.player->Town->AllCitizens[0]->SetTokenCount(9);
  }
  TestEconomy economy;
};

TEST_F(TokenTest, RequestReadsPropertiesOfItsTarget) {
  const CitizenTokenRequestData known(*economy.player->Town->AllCitizens[0], 5, "me");
  EXPECT_EQ(known.Rarity(), Enums::RARITY::RARE);
  EXPECT_EQ(known.TokenResourceID(), TestEconomy::c_unitTokens);
  EXPECT_EQ(known.GetTokensAvailableForDonation(*economy.player->Town), 9);
  const CitizenTokenRequestData unknown(*New<CitizenData>(999, 1), 5, "me");
  EXPECT_EQ(unknown.Rarity(), Enums::RARITY::NONE);
  EXPECT_EQ(unknown.Faction(), Enums::FACTION::GENERIC);
  EXPECT_TRUE(unknown.IsTargetMaxLevel(*economy.player->Town));
  EXPECT_FALSE(unknown.HasUnlockedTarget(*economy.player->Town));
  unknown.Clone()->ModifyTokenAmount(*economy.player->Town, -3, nullptr, false);
  EXPECT_EQ(economy.player->Town->AllCitizens[0]->RewardTokens(), 9);
}

TEST_F(TokenTest, SumsDonationsByDonor) {
  const auto request = New<TokenRequest>();
  EXPECT_TRUE(request->IsCompleted());  // there is no data yet
  request->m_data = New<CitizenTokenRequestData>(*economy.player->Town->AllCitizens[0], 5, "me");
  request->m_expireTime = QorvTime(economy.clock.Utc());
  request->m_id.GenerateID();
  for (const auto& [giver, amount] : {std::pair("a", 2), std::pair("b", 1), std::pair("a", 1)}) {
    const auto gift = New<TokenDonation>();
    gift->m_playerID = giver;
    gift->m_amount = amount;
    request->m_data->RecordDonation(gift);
  }
  EXPECT_EQ(request->m_data->GetAmountDonatedByPlayer("a"), 3);
  EXPECT_EQ(request->DonationsRemaining(), 5);  // only the server changes the received amount
  EXPECT_FALSE(request->IsCompleted());

  const Json written = Json::Parse(SerializerBridge::ToJson(request));
  EXPECT_EQ(written["Obj"]["DonationsRemaining"].AsInt(), 5);
  const Ref<TokenRequest> read{SerializerBridge::FromJson(written.ToText()).GetObject<TokenRequest>()};
  ASSERT_TRUE(read);
  EXPECT_EQ(read->m_id, request->m_id);
  EXPECT_EQ(read->m_data->TokenTypeDisplayName(), "Citizen");
  EXPECT_EQ(read->m_data->DonationRecord().size(), 3U);
  economy.Wait(TimeSpan::FromMilliseconds(1));
  EXPECT_TRUE(request->IsCompleted());
}

// --- PlayerGuildData ---

TEST_F(TokenTest, ReadsGuildAndGiftingDataFromJson) {
  QSJsonReader guild(R"({"CurrentGuildID":"7","m_guildJoinTime":null,"JoinedGuild":true,"PendingDonations":[{}],
                         "GuildSafe":{"m_guildSafe":null,"m_tier":2}})");
  const auto own = New<PlayerGuildData>(guild);
  EXPECT_EQ(own->CurrentGuildID, "7");
  EXPECT_EQ(own->GuildMembershipDuration(), TimeSpan());
  EXPECT_EQ(own->GuildSafe()->Tier(), 2);
  EXPECT_EQ(own->GuildSafe()->SafeID(), -1);
  own->CompleteTokenActionDelay(*New<GuildConfig>());
  EXPECT_EQ(own->GuildMembershipDuration(), TimeSpan::FromHours(3));

  const auto asked = [](const std::string& a_request) {
    QSJsonReader reader(R"({"m_currentTokenRequest":)" + a_request + R"(,"m_totalTokensGiftedToday":4})");
    const auto gifts = New<PlayerTokenGiftingData>(reader);
    EXPECT_EQ(gifts->m_totalTokensGiftedToday, 4);
    return gifts->m_currentTokenRequest ? gifts->m_currentTokenRequest->ToString() : "none";
  };
  constexpr const char* c_id = "11111111-2222-3333-4444-555555555555";
  EXPECT_EQ(asked(R"({"other":1,"m_ID":")" + std::string(c_id) + "\"}"), c_id);
  EXPECT_EQ(asked("null"), "none");
  EXPECT_EQ(asked(R"({"m_ID":"broken"})"), "none");
}

TEST_F(TokenTest, ChargesForGuildAndRevertsInReverseOrder) {
  using enum Enums::RTYPE;
  economy.Info().Resources->Set(GOLD, 700);
  GuildConfigHelper::PurchaseCreateGuild(*New<GuildConfig>());
  EXPECT_EQ(economy.Info().GetResourceBalance(GOLD), 200);
  int32_t reverted = 0;
  const auto revert = New<GuildTransactionRevertData>(economy.player, [&] { ++reverted; });
  revert->AddOp(New<RestoreResourceAmountOp>(GOLD, 700));
  revert->AddOp(New<RestoreResourceAmountOp>(GOLD, 1));  // must be undone first
  revert->DoRevert();
  EXPECT_EQ(economy.Info().GetResourceBalance(GOLD), 700);
  EXPECT_EQ(reverted, 1);
}

}  // namespace
}  // namespace qorv
