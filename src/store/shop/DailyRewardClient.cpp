#include "store/shop/DailyRewardClient.h"

#include "foundation/json/JsonMarks.h"
#include "foundation/json/JsonRecords.h"
#include "foundation/logging/Guarded.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "net/ClientConfig.h"
#include "platform/tasks/Runnable.h"
#include "services/login/LoginIDs.h"

namespace qorv {

QORV_DESCRIBE(DailyReward) {
  type.Add("TemplateId", &Self::TemplateId).JsonName("templateId");
  type.Add("Quantity", &Self::Quantity).JsonName("quantity");
  type.Method("OnDeserializedFromJSON", &Self::OnDeserializedFromJSON).With(New<JsonAfterRead>());
}
QORV_DESCRIBE(DailyRewardClient) {}
QORV_DESCRIBE(DailyRewardClient::RewardResults) {
  type.In<DailyRewardClient>();
}
QORV_DESCRIBE(DailyRewardClient::Ladder) {
  type.In<DailyRewardClient>();
  QORV_FIELDS(availableRewards, issuedRewards);
}
QORV_DESCRIBE(DailyRewardClient::Schedule) {
  type.In<DailyRewardClient>();
  QORV_FIELDS(hasReward, activeDay, millisecondsToNext, ladder);
}

// --- DailyReward ---

const Factory& DailyReward::RewardFactory() {
  static const Ref<Factory> factory = Factory::CreateFactory("DailyRewardClient");
  return *factory;
}

void DailyReward::OnDeserializedFromJSON() {
  Creator = Ref<Factory::ICreator>(RewardFactory().GetCreator<Factory::ICreator>(TemplateId));
}

Ref<DailyReward> DailyReward::CreateRewardFromJson(const Json& a_json) {
  const std::optional<std::string> id = a_json["templateId"].AsText();
  const std::optional<int32_t> quantity = a_json["quantity"].AsInt();
  if (!id || !quantity) return nullptr;
  const auto reward = New<DailyReward>();
  reward->TemplateId = *id;
  reward->Quantity = *quantity;
  reward->OnDeserializedFromJSON();
  return reward;
}

// --- Requests ---

LogSubSystem& DailyRewardClient::SubSys = LogSubSystem::Create("DailyRewardClient", LogLevel::All);

static constexpr char RUNNABLE_NAME[] = "DailyRewardClient";

void DailyRewardClient::Initialize() {
  Runnable::Cancel(RUNNABLE_NAME);
  m_serverBaseURL = ClientConfig::Get().GetVeskarURL("OrderService");
  DailyReward::RewardFactory();
}

Ref<QVWWW::Request> DailyRewardClient::Post(const char* a_method, WebForm a_form) const {
  return QVWWW::RequestContentsWithTransaction(m_serverBaseURL + a_method, LoginIDs::CID(), std::move(a_form));
}
static bool IsGood(const QVWWW::Request& a_request) {
  return a_request.Status() == QVWWW::Status::Success && a_request.json()["status"].AsInt() == 0;
}

void DailyRewardClient::HasDailyReward(HasDailyRewardCallback a_callback) {
  Runnable::Run(HasDailyRewardCR(Post("hasDailyReward", LoginIDs::Form()), std::move(a_callback)), RUNNABLE_NAME);
}
Routine DailyRewardClient::HasDailyRewardCR(Ref<QVWWW::Request> a_request, HasDailyRewardCallback a_callback) {
  co_await a_request;
  if (!IsGood(*a_request)) {
    a_callback(false, false, 0, 0);
    co_return;
  }
  const Json& reply = a_request->json();
  a_callback(true, reply["result"].AsInt().value_or(0) != 0, reply["activeDay"].AsInt().value_or(0),
             reply["totalNumberOfDays"].AsInt().value_or(0));
}

static const char* BoolText(bool a_value) {
  return a_value ? "true" : "false";
}
void DailyRewardClient::GetDailyRewards(GetRewardsCallback a_callback, bool a_allowDuplicates,
                                        int32_t a_consumableRewardItems, bool a_sendToMailbox) {
  WebForm form = LoginIDs::Form();
  form.Add("allowDuplicateItems", BoolText(a_allowDuplicates));
  form.Add("consumableRewardItems", std::to_string(a_consumableRewardItems));
  form.Add("mailboxDelivery", BoolText(a_sendToMailbox));
  Runnable::Run(GetDailyRewardsCR(Post("getDailyRewards", std::move(form)), std::move(a_callback)), RUNNABLE_NAME);
}

static std::vector<Ref<DailyReward>> RewardsIn(const Json& a_groups) {
  std::vector<Ref<DailyReward>> rewards;
  for (const Json& group : a_groups.Items()) {
    for (const Json& item : group["items"].Items()) {
      if (const Ref<DailyReward> reward = DailyReward::CreateRewardFromJson(item)) rewards.push_back(reward);
    }
  }
  return rewards;
}
Routine DailyRewardClient::GetDailyRewardsCR(Ref<QVWWW::Request> a_request, GetRewardsCallback a_callback) {
  co_await a_request;
  if (!IsGood(*a_request)) {
    a_callback(false, nullptr);
    co_return;
  }
  const Json& reply = a_request->json();
  const auto results = New<RewardResults>();
  results->chosenRewards = RewardsIn(reply["chosen"]);
  results->notChosenRewards = RewardsIn(reply["notChosen"]);
  results->rewardKey = reply["rewardKey"].AsText().value_or("");
  results->activeDay = reply["activeDay"].AsInt().value_or(0);
  results->totalNumberOfDays = reply["totalNumberOfDays"].AsInt().value_or(0);
  a_callback(true, results);
}

void DailyRewardClient::GetDailyRewardSchedule(GetRewardScheduleCallback a_callback) {
  Runnable::Run(GetDailyRewardScheduleCR(Post("getDailyRewardSchedule", LoginIDs::Form()), std::move(a_callback)),
                RUNNABLE_NAME);
}
Routine DailyRewardClient::GetDailyRewardScheduleCR(Ref<QVWWW::Request> a_request,
                                                    GetRewardScheduleCallback a_callback) {
  co_await a_request;
  Ref<Schedule> schedule;
  if (IsGood(*a_request)) {
    Guarded(a_request.Get(), "reading the daily rewards",
            [&] { schedule = FromJson<Ref<Schedule>>(a_request->json()); });
  }
  if (a_callback) a_callback(schedule != nullptr, schedule);
}

}  // namespace qorv
