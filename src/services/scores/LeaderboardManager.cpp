/*
 * Sends scores to the scoring service and fills leaderboards from its JSON replies. Each call on
 * LeaderboardManager creates a request object and enqueues it; its OnProcess builds a form, posts
 * it, waits for the reply and finally reports through OnComplete. The three request classes each
 * have their own static queue, shared by their instances. Replies pass through IsAccepted and
 * ParseScores, and the receiving board decides which scores it keeps. The service URL has to be
 * set before the first request is posted, which OnCreateInstance takes care of.
 */
#include "services/scores/LeaderboardManager.h"

#include <fmt/ranges.h>

#include <cmath>

#include "foundation/logging/Log.h"
#include "foundation/text/JavaBool_Extension.h"
#include "foundation/text/String_Extension.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "foundation/types/Enum.h"
#include "net/ClientConfig.h"
#include "net/QVWWW.h"
#include "net/ports/LoginIDsPort.h"
#include "services/friends/PlayerHandle.h"
#include "services/login/RequestQueue.h"
#include "services/scores/FeaturedLeaderboard.h"
#include "services/scores/LeaderboardBackupFile.h"
#include "services/scores/ScoreData.h"

namespace qorv {

QORV_DESCRIBE(LeaderboardManager) {}

LogSubSystem& LeaderboardManager::SubSys = LogSubSystem::Create("Leaderboards", LogLevel::All);

double LeaderboardManager::MSFromDateTime(const DateTime& a_date) {
  return (a_date - DateTime::FromUnixMilliseconds(0)).TotalMilliseconds();
}
// Rounds to the nearest whole millisecond, so 1500.6 becomes 1501.
DateTime LeaderboardManager::DateTimeFromMS(double a_milliseconds) {
  return DateTime::FromUnixMilliseconds(std::round(a_milliseconds));
}

namespace {

using ServiceType = Leaderboard::ServiceType;

// --- Parameters and responses ---

WebForm StartForm() {
  WebForm form;
  form.Add("cid", LoginIDsPort::Get().CID());
  return form;
}
void AddWhenSet(WebForm& a_form, const char* a_name, const std::string& a_value) {
  if (!a_value.empty()) a_form.Add(a_name, a_value);
}
// A false value is left out of the form instead of being sent.
void AddWhenTrue(WebForm& a_form, const char* a_name, bool a_value) {
  if (a_value) a_form.Add(a_name, JavaBool_Extension::ToJavaBool(true));
}
template <class Whole>
void AddUnless(WebForm& a_form, const char* a_name, Whole a_value, Whole a_default) {
  // Both values must have the same type for the template to be deduced, which is why callers write
  // int64_t{0} for 64-bit fields.
  if (a_value != a_default) a_form.Add(a_name, a_value);
}
void AddType(WebForm& a_form, Leaderboard::RequestType a_type) {
  a_form.Add("type", a_type == Leaderboard::RequestType::Score ? "SCORE" : "XP");
}
template <class Request>
void AddFriends(WebForm& a_form, const Request& a_request, bool a_includeQVFriends) {
  // The flag is a separate argument because the two kinds of board spell that field differently.
  // The other two fields have the same names in both, so the template can read them directly.
  AddWhenTrue(a_form, "includeQVFriends", a_includeQVFriends);
  std::vector<std::string> providers;
  for (const AuthenProvider provider : a_request.includeAuthenticatorFriends) {
    providers.push_back(EnumTable::Describe(TypeOf<AuthenProvider>(), static_cast<int64_t>(provider)));
  }
  // Without providers the joined text is empty and the parameter is omitted.
  AddWhenSet(a_form, "includeRecommendedAuthenticators", fmt::format("{}", fmt::join(providers, ",")));
  AddWhenTrue(a_form, "includeRecommendedEveryone", a_request.includeRecommendedFriends);
}

Ref<QVWWW::Request> Post(const char* a_method, WebForm a_form) {
  // The method name is appended as it stands, with no separator added.
  const std::string url = LeaderboardManager::WebServiceURL() + a_method;
  return QVWWW::RequestContentsWithTransaction(url, LoginIDsPort::Get().CID(), std::move(a_form));
}

// Returns true if the service has accepted the request.
bool IsAccepted(const Ref<QVWWW::Request>& a_request) {
  // The tests build on each other: the status is read only from an existing request, and the JSON
  // only after a successful transfer.
  if (!a_request || a_request->Status() != QVWWW::Status::Success || !a_request->json().IsObject()) return false;
  const Json& status = a_request->json()["status"];
  // A null status counts as accepted, just like 0; a status of 3 would be a refusal.
  return status.IsNull() || status.AsInt() == 0;
}

template <class Add>
void ParseScores(const Json& a_scores, const Add& a_addScore) {
  for (const Json& record : a_scores.Items()) {
    // Records that do not give a score are skipped, and the rest are passed on in the order of the
    // reply.
    if (Ref<ScoreData> score = ScoreData::CreateFromJSON(record)) a_addScore(std::move(score));
  }
}

// --- SubmitRequestQueue ---

class SubmitRequestQueue final : public RequestQueue {
  QORV_TYPE(SubmitRequestQueue, RequestQueue)
 public:
  SubmitRequestQueue(Ref<ScoreData> a_data, std::function<void(bool)> a_callback)
      : m_data(std::move(a_data)), m_callback(std::move(a_callback)) {}

 protected:
  Queue& InternalQueue() const override {
    // Being a static local, the queue is created on first use and shared by all submissions.
    static Queue m_requestQueue;
    return m_requestQueue;
  }
  bool IsComplete() const override { return m_complete; }
  void OnComplete() override {
    // The callback may be empty, as it is for the scores from the backup file.
    if (m_callback) m_callback(m_success);
  }
  Routine OnProcess() override {
    // A score that fails validation is not sent. m_success then stays false, and the callback
    // still gets its answer.
    if (ScoreData::Validate(m_data.Get())) {
      WebForm form = StartForm();
      form.Add("leaderboard", m_data->leaderboardID);
      form.Add("timestamp", std::llround(LeaderboardManager::MSFromDateTime(m_data->date)));
      form.Add("score", m_data->value);
      AddUnless(form, "experience", m_data->experience, int64_t{0});
      const Ref<QVWWW::Request> request = Post("submitScore", std::move(form));
      co_await request;
      m_success = IsAccepted(request);
    }
    // Set before OnComplete, so that the request already counts as complete while the callback
    // runs.
    m_complete = true;
    OnComplete();
  }

 private:
  Ref<ScoreData> m_data;
  std::function<void(bool)> m_callback;
  bool m_success = false;
  bool m_complete = false;
};

// --- LeaderboardRequestQueue ---

class LeaderboardRequestQueue final : public RequestQueue {
  QORV_TYPE(LeaderboardRequestQueue, RequestQueue)
 public:
  LeaderboardRequestQueue(Ref<Leaderboard> a_board, Leaderboard::Callbacks a_callbacks)
      : m_data(std::move(a_board)), m_callbacks(std::move(a_callbacks)) {
    m_data->loading = true;  // set before the request starts, so that screens wait for the users of the scores
  }

 protected:
  Queue& InternalQueue() const override {
    static Queue m_requestQueue;
    return m_requestQueue;
  }
  bool IsComplete() const override { return m_complete; }
  void OnComplete() override {
    if (!m_callbacks.receiver) return;
    if (m_callbacks.onDone) m_callbacks.onDone(m_success);
    // This also runs after a failed load, with whatever scores the board holds by then.
    if (m_callbacks.onScores) m_callbacks.onScores(m_data->scores());
  }
  Routine OnProcess() override {
    if (!CanBeAsked()) {
      // Nothing is posted, but the request still has to finish: this clears the loading flag and
      // reports failure.
      Finish();
      co_return;
    }
    const Ref<QVWWW::Request> request = Post(Method(), MakeForm());
    co_await request;
    // Read is called only for accepted replies. It must run before the users are loaded, because
    // it adds the scores that they are looked up for.
    m_success = IsAccepted(request) && Read(request->json());
    if (m_data->isGuildRequest) {
      Finish();
    } else {
      // The captured reference keeps this object alive until the users have arrived. Only then do
      // the callbacks run, so they can rely on the lookup being over.
      ScoreData::LoadUsers(m_data->scores(), [self = Ref(this)] { self->Finish(); });
    }
  }

 private:
  void Finish() {
    m_complete = true;
    // Cleared before the callbacks, so that they see a board that is no longer loading.
    m_data->loading = false;
    OnComplete();
  }

  // The id wins over the categories. Take lets only one of them be set, so the choice matters only
  // for boards whose fields are filled in directly.
  const std::string& Names() const { return m_data->id.empty() ? m_data->categories : m_data->id; }
  const char* Method() const {
    switch (m_data->serviceType) {
      case ServiceType::Pages:
        return "getLeaderboardList";
      case ServiceType::HighestScores:
        return "getHighestScores";
      case ServiceType::RandomScores:
        return "getRandomPlayers";
      default:
        return "getRanking";
    }
  }

  // Only rankings can be requested for several leaderboards at once.
  bool CanBeAsked() const {
    if (Names().empty()) return false;
    const std::vector<std::string_view> parts = String_Extension::Split(std::string_view(Names()), ",");
    if (parts.size() == 1) return true;
    const auto isName = [](std::string_view a) { return !a.empty() && a.size() <= ScoreData::MAX_ID_LENGTH; };
    // For a ranking, "a,b" passes because both parts are non-empty and short enough. The same text
    // for any other service is turned down.
    return m_data->serviceType == ServiceType::UserRanking && std::ranges::all_of(parts, isName);
  }

  WebForm MakeForm() const {
    const Leaderboard& board = *m_data;
    WebForm form = StartForm();
    AddType(form, board.requestType);
    // Friends are sent only for boards of players. A guild request names the primary guild
    // instead, if there is one.
    if (!board.isGuildRequest) {
      AddFriends(form, board, board.includeQVFriends);
    } else if (!board.primaryGuildId.empty()) {
      form.Add("objectId", board.primaryGuildId);
      form.Add("objectType", "GUILD");
    }
    // Pages share the plural parameter names with rankings, although CanBeAsked lets them through
    // with a single name only.
    const bool takesSeveral = board.serviceType == ServiceType::UserRanking || board.serviceType == ServiceType::Pages;
    if (takesSeveral) {
      form.Add(board.id.empty() ? "categories" : "leaderboards", Names());
      if (board.timeSlice != TimeSlice::AllTime) form.Add("timeSlices", KeyOf(board.timeSlice));
      if (board.serviceType == ServiceType::Pages) {
        // The values left out here equal the defaults of LoadListScoresArgs: page size 10, page 1
        // and padding 5. Unchanged arguments therefore add none of the three parameters.
        AddUnless(form, "pageSize", board.requestRange.Count, 10);
        AddUnless(form, "page", board.requestRange.Min, int64_t{1});
        AddUnless(form, "contextPadding", board.contextPadding, 5);
      }
      AddWhenSet(form, board.isGuildRequest ? "includeGuildIds" : "includePlayerIds", board.includedPlayers);
    } else {
      form.Add(board.id.empty() ? "category" : "leaderboard", Names());
      if (board.timeSlice != TimeSlice::AllTime) form.Add("timeSlice", KeyOf(board.timeSlice));
      // Here 0 means no count and -1 no limit. The defaults of LoadHighScoresArgs, from 0 to -1
      // with 10 results, send maxResults 10 and minValue 0 but no maxValue.
      AddUnless(form, "maxResults", board.requestRange.Count, 0);
      AddUnless(form, "minValue", board.requestRange.Min, int64_t{-1});
      AddUnless(form, "maxValue", board.requestRange.Max, int64_t{-1});
      if (board.serviceType == ServiceType::RandomScores) {
        AddWhenSet(form, board.isGuildRequest ? "excludeGuildIds" : "excludePlayerIds", board.excludedPlayers);
      }
    }
    AddWhenTrue(form, "useMostRecentScore", board.useMostRecentScore);
    return form;
  }

  bool Read(const Json& a_reply) const {
    // Must be the same key that MakeForm sends, since the reply is looked up by it.
    const std::string slice = KeyOf(m_data->timeSlice);
    const Json& result = a_reply["result"];
    switch (m_data->serviceType) {
      case ServiceType::UserRanking:
        if (!result.IsObject()) return false;
        // For the names "A,B" this reads the scores below "A" and then those below "B", each for
        // the requested time slice.
        for (const std::string_view name : String_Extension::Split(std::string_view(Names()), ",")) {
          Add(result[name][slice]);
        }
        return true;
      case ServiceType::Pages:
        if (!result.IsObject()) return false;
        // Each member holds a list of scores. A player found in more than one of them is kept
        // once, because AddScore refuses the second entry.
        for (const JsonMember& page : result[Names()][slice].Members()) Add(page.value);
        return true;
      default:
        // These replies carry a "ranks" array at the top level, not a "result" object.
        if (!a_reply["ranks"].IsArray()) return false;
        Add(a_reply["ranks"]);
        return true;
    }
  }
  void Add(const Json& a_scores) const {
    ParseScores(a_scores, [this](Ref<ScoreData> a_score) {
      // Has to be set before AddScore, whose test for duplicates compares the leaderboard ids.
      a_score->leaderboardID = m_data->id;
      m_data->AddScore(std::move(a_score));
    });
  }

  Ref<Leaderboard> m_data;
  Leaderboard::Callbacks m_callbacks;
  bool m_success = false;
  bool m_complete = false;
};

// --- FeaturedLeaderboardRequestQueue ---

class FeaturedLeaderboardRequestQueue final : public RequestQueue {
  QORV_TYPE(FeaturedLeaderboardRequestQueue, RequestQueue)
 public:
  explicit FeaturedLeaderboardRequestQueue(Ref<FeaturedLeaderboard> a_board) : m_result(std::move(a_board)) {}

 protected:
  Queue& InternalQueue() const override {
    static Queue m_requestQueue;
    return m_requestQueue;
  }
  bool IsComplete() const override { return m_complete; }
  // The board keeps the waiting callbacks itself, so it is only told the outcome.
  void OnComplete() override { m_result->OnLoadComplete(m_success); }
  Routine OnProcess() override {
    WebForm form = StartForm();
    AddType(form, m_result->RequestType);
    form.Add("contextPadding", m_result->ContextPadding);
    AddWhenTrue(form, "useMostRecentScore", m_result->UseMostRecentScore);
    AddFriends(form, *m_result, m_result->IncludeQVFriends);
    const Ref<QVWWW::Request> request = Post("getFeaturedLeaderboard", std::move(form));
    co_await request;
    m_success = IsAccepted(request) && Read(request->json()["result"]);
    // The users are looked up even after a failure, for the scores the board already holds. The
    // captured reference keeps this object alive until then.
    ScoreData::LoadUsers(m_result->scores(), [self = Ref(this)] {
      self->m_complete = true;
      self->OnComplete();
    });
  }

 private:
  static const JsonMember* FirstObject(const Json& a_object) {
    // Members whose value is not an object are passed over; null means that none was found.
    for (const JsonMember& member : a_object.Members()) {
      if (member.value.IsObject()) return &member;
    }
    return nullptr;
  }
  // The name of the first member is the id of the leaderboard. The name of its first member is the time slice.
  bool Read(const Json& a_result) const {
    const JsonMember* board = FirstObject(a_result);
    const JsonMember* slice = board ? FirstObject(board->value) : nullptr;
    if (!slice) return false;
    // The id and the time slice change only once both levels have been found, so a malformed reply
    // leaves the old ones in place.
    m_result->id = board->name;
    m_result->timeSlice = TimeSliceOf(slice->name);
    // ParseScores goes through the array from front to back, which gives AddTopRanked the order it
    // requires.
    ParseScores(slice->value["leaderboard"], [&](Ref<ScoreData> a_score) {
      a_score->leaderboardID = board->name;
      m_result->AddTopRanked(std::move(a_score));
    });
    ParseScores(slice->value["playerScoreWithContext"], [&](Ref<ScoreData> a_score) {
      a_score->leaderboardID = board->name;
      m_result->AddContext(std::move(a_score));
    });
    return true;
  }

  Ref<FeaturedLeaderboard> m_result;
  bool m_success = false;
  bool m_complete = false;
};

QORV_DESCRIBE(SubmitRequestQueue) {}
QORV_DESCRIBE(LeaderboardRequestQueue) {}
QORV_DESCRIBE(FeaturedLeaderboardRequestQueue) {}

// --- Leaderboards of live events ---

struct EventBoards final : LeaderboardPort {
  const Installation installed{*this};
  Ref<EventLeaderboard> CreateLeaderboard(const std::string& a_id, const Json& a_ranks) override {
    // This board is filled from ranks that the caller already has, without a request. Its id is
    // set, so it can be loaded again later.
    const auto board = New<Leaderboard>();
    board->id = a_id;
    ParseScores(a_ranks, [&](Ref<ScoreData> a_score) {
      a_score->leaderboardID = a_id;
      board->AddScore(std::move(a_score));
    });
    return board;
  }
} s_eventBoards;

}  // namespace

void LeaderboardManager::OnCreateInstance() {
  // The URL comes first, because the submissions started below need it when they are posted.
  sm_webServiceURL = ClientConfig::Get().GetVeskarURL("ScoringService");
  for (const Ref<ScoreData>& score : LeaderboardBackupFile::Load()) ReportScore(score, nullptr);
}

void LeaderboardManager::ReportScore(int64_t a_score, const std::string& a_leaderboardID,
                                     std::function<void(bool)> a_callback) {
  // The score gets the time of this call, not the time of sending, which may be later if other
  // submissions are waiting.
  ReportScore(New<ScoreData>(a_leaderboardID, a_score, Clock::Utc()), std::move(a_callback));
}
void LeaderboardManager::ReportScore(Ref<ScoreData> a_scoreData, std::function<void(bool)> a_callback) {
  New<SubmitRequestQueue>(std::move(a_scoreData), std::move(a_callback))->Enqueue();
}
void LeaderboardManager::LoadScores(Ref<Leaderboard> a_board, Leaderboard::Callbacks a_callbacks) {
  // The constructor marks the board as loading, so the flag is already set when this returns.
  New<LeaderboardRequestQueue>(std::move(a_board), std::move(a_callbacks))->Enqueue();
}
void LeaderboardManager::LoadScores(const std::string& a_boardID, bool a_includeQVFriends,
                                    std::vector<AuthenProvider> a_includeAuthenticatorFriends,
                                    bool a_includeRecommendedFriends, Leaderboard::Callbacks a_callbacks) {
  Leaderboard::LoadUserScoresArgs args;
  args.m_ids = a_boardID;
  args.m_includeQVFriends = a_includeQVFriends;
  args.m_includeAuthenticatorFriends = std::move(a_includeAuthenticatorFriends);
  args.m_includeRecommendedFriends = a_includeRecommendedFriends;
  // The new board is kept alive by its queued request. The caller sees its scores only through
  // onScores.
  CreateLeaderboard()->LoadScores(args, std::move(a_callbacks));
}
void LeaderboardManager::LoadFeaturedLeaderboard(Ref<FeaturedLeaderboard> a_request) {
  if (a_request) New<FeaturedLeaderboardRequestQueue>(std::move(a_request))->Enqueue();
}

}  // namespace qorv
