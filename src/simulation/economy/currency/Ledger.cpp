/*
 * Records changes of balances and sends them to the server in batches. Credit and Debit create an
 * Entry that waits in the pending list until the next frame; a worker thread then stores it in the
 * registry, from which a pulse uploads it. An accepted batch is flushed from the registry, any
 * other is reset for a later attempt. The routines and the worker both use the registry, and once
 * the processor is stopped the routines end at their next check.
 */
#include "simulation/economy/currency/Ledger.h"

#include <atomic>
#include <cstdlib>

#include "foundation/files/Cipher.h"
#include "foundation/logging/Log.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "net/ClientConfig.h"
#include "net/QVWWW.h"
#include "net/ports/LoginIDsPort.h"
#include "platform/device/OS.h"
#include "platform/tasks/Runnable.h"
#include "platform/tasks/TaskProcessor.h"
#include "simulation/economy/currency/LedgerRegistry.h"

namespace qorv {

QORV_DESCRIBE(Ledger::Entry) {}

// The account and the time are taken when the change happens, not when it is uploaded. endTime
// copies startTime, so startTime must be declared before it.
Ledger::Entry::Entry(std::string a_currencyID, int64_t a_amount, int64_t a_balance, const PurchaseInfo& a_purchaseInfo)
    : cid(LoginIDsPort::Get().CID()),
      transRefNum(a_purchaseInfo.transactionReferenceNumber),
      currencyType(std::move(a_currencyID)),
      amount(a_amount),
      balance(a_balance),
      itemId(a_purchaseInfo.templateId),
      itemType(a_purchaseInfo.itemType ? a_purchaseInfo.itemType->Name() : ""),
      itemQuantity(a_purchaseInfo.quantity),
      reason(a_purchaseInfo.reason),
      traceId(Cipher::NewGuid()),
      startTime(Clock::Local()),
      endTime(startTime),
      gameDetails(a_purchaseInfo.gameDetails) {}

Json Ledger::Entry::ToJSON() const {
  Json json = Json::Object({{"cid", cid},
                            {"transRefNum", transRefNum},
                            {"currencyType", currencyType},
                            {"amount", amount},
                            {"balance", balance}});
  // Sent as text, and left out if the change has no item.
  if (itemId != 0) json.Set("itemId", std::to_string(itemId));
  json.Set("itemType", itemType);
  json.Set("itemQuantity", itemQuantity);
  json.Set("reason", Value(reason).ToText());
  json.Set("traceId", traceId);
  json.Set("startTime", startTime.ToUtc().ToUnixMilliseconds());
  json.Set("endTime", endTime.ToUtc().ToUnixMilliseconds());
  if (IsReset()) json.Set("reset", "true");
  json.Set("sequenceId", entryId);
  return json;
}

namespace {

using Entries = std::vector<Ref<Ledger::Entry>>;

// A task for the worker thread of the ledger. Logs exceptions, so that the task always completes.
class LedgerTask final : public BackgroundTask {
 public:
  explicit LedgerTask(std::function<void()> a_work) : m_work(std::move(a_work)) {}
  void Process() override {
    try {
      m_work();
    } catch (const std::exception& error) {
      log::Final(Ledger::SubSys.Error() + error.what());
    }
  }
  Routine Complete() override { co_return; }

 private:
  std::function<void()> m_work;
};

class Processor : public Object {
 public:
  // The routines take a Ref by value, which keeps the Processor alive while they are suspended,
  // even after s_ledger has been cleared.
  static Routine StartCR(Ref<Processor> a_self);
  void AddPending(Ref<Ledger::Entry> a_entry);
  void StorePendingEntries();
  void Upload(const char* a_name) { Runnable::Run(UploadCR(Ref<Processor>(this)), a_name); }
  void Stop();
  // True if no upload is running and the registry contains all entries, including those of earlier runs, except for the
  // pending ones.
  bool IsSettled() const { return IsStored() && !isUploading; }
  bool IsEmpty() const { return pending.empty() && IsStored() && registry->IsEmpty(); }

  // Touched by the routines and callers but not by the worker, which gets each batch moved into
  // its task.
  Entries pending;
  std::unique_ptr<LedgerRegistry> registry;  // null until ClientConfig is initialised
  bool isUploading = false;

 private:
  bool IsStored() const { return m_isLoaded && m_onTheWay == 0; }
  static Routine StorePendingEntriesCR(Ref<Processor> a_self);
  static Routine PulseCR(Ref<Processor> a_self);
  static Routine UploadCR(Ref<Processor> a_self);
  static Routine Send(std::string a_transactions, bool& a_isAccepted);
  Ref<LedgerTask> Queue(std::function<void()> a_work) {
    const auto task = New<LedgerTask>(std::move(a_work));
    m_tasks->AddTask(task);
    return task;
  }
  void StartPulse() {
    // exchange returns the old value, so a second pulse is not started while one is running.
    if (!std::exchange(m_uploadActive, true)) Runnable::Run(PulseCR(Ref<Processor>(this)), "LedgerPulseUpdate");
  }

  Ref<TaskProcessor> m_tasks;
  std::atomic<bool> m_isLoaded = false;  // entries of earlier runs are loaded
  std::atomic<int> m_onTheWay = 0;       // number of batches that the worker has not stored yet
  bool m_updatePending = false;
  bool m_uploadActive = false;
  bool m_isStopped = false;
};

Ref<Processor> s_ledger;
// A count rather than a flag, so that several Holds can overlap.
int s_holds = 0;

Routine Processor::StartCR(Ref<Processor> a_self) {
  Processor& self = *a_self;
  // Entries may already arrive during this wait. They stay in pending, because AddPending stops
  // early while there is no registry.
  co_await While([&self] {
    return !self.m_isStopped && !(ClientConfig::HasInstance() && ClientConfig::Instance()->IsInitialized());
  });
  if (self.m_isStopped) co_return;
  self.registry = std::make_unique<LedgerRegistry>(OS::GetStableFilesDirectory() + "/Ledger.db");
  self.m_tasks = New<TaskProcessor>();
  self.m_tasks->Start();
  // Queued ahead of any batch. m_isLoaded is set only after LoadLocal has returned, and uploads
  // wait for it.
  self.Queue([&self] {
    self.registry->LoadLocal();
    self.m_isLoaded = true;
  });
  if (!self.pending.empty()) self.StorePendingEntries();
  self.StartPulse();  // uploads the entries of earlier runs
}

void Processor::AddPending(Ref<Ledger::Entry> a_entry) {
  pending.push_back(std::move(a_entry));
  if (!registry) return;
  // The flag lets all changes of one frame share a single routine: three changes lead to one
  // Update with three entries.
  if (!std::exchange(m_updatePending, true))
    Runnable::Run(StorePendingEntriesCR(Ref<Processor>(this)), "LedgerApplyUpdateWait");
  StartPulse();
}

Routine Processor::StorePendingEntriesCR(Ref<Processor> a_self) {
  co_await NextFrame();
  // Cleared before storing, so that the next entry starts a new routine.
  a_self->m_updatePending = false;
  if (!a_self->m_isStopped) a_self->StorePendingEntries();
}

void Processor::StorePendingEntries() {
  // Raised before pending is emptied. Otherwise IsEmpty and IsSettled could miss a batch that is
  // in neither pending nor the registry.
  ++m_onTheWay;
  Queue([this, entries = std::exchange(pending, {})] {
    registry->Update(entries);
    --m_onTheWay;
  });
  StartPulse();
}

// Waits before each upload, so a new entry is sent after up to about 30 seconds and a failed batch
// is tried again 30 seconds after its attempt ended. Ends when nothing is left; the next entry
// then starts a new pulse.
Routine Processor::PulseCR(Ref<Processor> a_self) {
  while (!a_self->m_isStopped && !a_self->IsEmpty()) {
    co_await RealSeconds(30);
    if (!a_self->m_isStopped) co_await Done(Runnable::Run(UploadCR(a_self), "LedgerPulseUpload"));
  }
  a_self->m_uploadActive = false;
}

Routine Processor::UploadCR(Ref<Processor> a_self) {
  Processor& self = *a_self;
  // Holds are checked only here. An upload that has passed this point runs on even if a Hold is
  // created.
  co_await While([&self] { return !self.m_isStopped && (!self.m_isLoaded || self.isUploading || s_holds > 0); });
  if (self.m_isStopped || !self.registry || self.registry->IsEmpty()) co_return;
  // Checked before MarkSent, so that without a connection the entries stay unmarked.
  if (!IsFullConnection(Reachability::CurrentStatus())) co_return;
  // From here on, a batch that is not empty must end in Flush or ResetFlush.
  const Entries batch = self.registry->MarkSent(LoginIDsPort::Get().CID());
  if (batch.empty()) co_return;
  self.isUploading = true;
  // Shared with the task, because this routine may end on a stop while the worker is still
  // writing.
  const auto text = std::make_shared<std::string>();
  const Ref<LedgerTask> write = self.Queue([batch, text] {
    Json transactions = Json::Array();
    for (const Ref<Ledger::Entry>& entry : batch) {
      try {
        transactions.Add(entry->ToJSON());
      } catch (const std::exception& error) {  // the other entries are sent anyway
        log::Final(Ledger::SubSys.Error() + "Row " + entry->entryId + " cannot be sent: " + error.what());
      }
    }
    *text = "{\"transactions\": " + transactions.ToText() + "}";
  });
  // The text may be read only when the task is complete. If the wait ends because of a stop, Send
  // is skipped and the batch is reset below.
  co_await While([&] { return !write->IsComplete() && !self.m_isStopped; });
  bool isAccepted = false;
  if (!self.m_isStopped) co_await Through(Send(*text, isAccepted));
  if (isAccepted && !self.m_isStopped) {
    const Ref<LedgerTask> flush = self.Queue([&self] { self.registry->Flush(); });
    co_await While([&] { return !flush->IsComplete() && !self.m_isStopped; });
  } else {
    self.registry->ResetFlush();
  }
  // Cleared only after the flush, so that the next upload does not mark entries while this batch
  // is still in the registry.
  self.isUploading = false;
}

// a_isAccepted refers to a variable of the caller, which must therefore wait until this routine is
// done.
Routine Processor::Send(std::string a_transactions, bool& a_isAccepted) {
  const std::string cid = LoginIDsPort::Get().CID();
  WebForm form;
  form.Add("data", a_transactions);
  form.Add("cid", cid);
  const Ref<QVWWW::Request> request = QVWWW::RequestContentsWithTransaction(
      ClientConfig::Get().GetVeskarURL("CoinService") + "updateBalanceBatch", cid, std::move(form));
  co_await request;
  // A successful request is not enough; the answer itself must also accept the batch.
  a_isAccepted = request->Status() == QVWWW::Status::Success && QVWWW::IsAccepted(request->json());
}

void Processor::Stop() {
  // Set first, so that the waiting routines give up before the last batch is queued.
  m_isStopped = true;
  if (!m_tasks) return;
  // Also needed without new entries: it retries changes that could not be stored before.
  Queue([this, entries = std::exchange(pending, {})] { registry->Update(entries); });
  m_tasks->Stop();
}

}  // namespace

void Ledger::Start() {
  LedgerItemType::LoadTypes();
  if (s_ledger) return;
  s_ledger = New<Processor>();
  Runnable::Run(Processor::StartCR(s_ledger), "LedgerStart");
}
void Ledger::Stop() {
  // s_ledger is cleared before the processor stops, so later credits and debits are ignored. The
  // local Ref keeps it alive until Stop returns.
  if (const Ref<Processor> ledger = std::exchange(s_ledger, nullptr)) ledger->Stop();
}
bool Ledger::IsLedgerActive() {
  return s_ledger != nullptr;
}

void Ledger::Credit(const std::string& a_currencyID, int64_t a_amount, int64_t a_balance, const PurchaseInfo& a_info) {
  // The sign comes from the method, not from the caller: Credit stores 5 for -5, and Debit stores
  // -5 for 5.
  if (s_ledger) s_ledger->AddPending(New<Entry>(a_currencyID, std::abs(a_amount), a_balance, a_info));
}
void Ledger::Debit(const std::string& a_currencyID, int64_t a_amount, int64_t a_balance, const PurchaseInfo& a_info) {
  if (s_ledger) s_ledger->AddPending(New<Entry>(a_currencyID, -std::abs(a_amount), a_balance, a_info));
}
void Ledger::UploadLedger() {
  if (s_ledger) s_ledger->Upload("LedgerUpload");
}

const std::vector<Ref<Ledger::Entry>>& Ledger::PendingEntries() {
  static const Entries s_none;
  return s_ledger ? s_ledger->pending : s_none;
}

// Only keeps new uploads from starting. Whoever needs a steady registry must also wait until
// IsSettled is true.
Ledger::Hold::Hold() {
  ++s_holds;
}
Ledger::Hold::~Hold() {
  --s_holds;
}
bool Ledger::Hold::IsSettled() const {
  return !s_ledger || s_ledger->IsSettled();
}

// Adds the changes not yet confirmed to the given balances. A batch on its way to the worker is
// found neither in the registry nor in pending, so the result is complete only while IsSettled is
// true.
std::map<std::string, int64_t> Ledger::WithWaiting(std::map<std::string, int64_t> a_balances) {
  if (!s_ledger) return a_balances;
  const std::string cid = LoginIDsPort::Get().CID();
  std::map<std::string, LedgerRegistry::Waiting> waiting;
  if (s_ledger->registry) s_ledger->registry->AddWaiting(cid, waiting);
  for (const Ref<Entry>& entry : s_ledger->pending) LedgerRegistry::AddWaiting(*entry, cid, waiting);
  for (const auto& [currency, sum] : waiting) {
    const auto balance = a_balances.find(currency);
    // With a balance of 100 and a waiting sum of 15 the result is 115; after a reset the old
    // balance no longer counts and the result is 15. Currencies missing from a_balances are not
    // added.
    if (balance != a_balances.end()) balance->second = sum.amount + (sum.isReset ? 0 : balance->second);
  }
  return a_balances;
}

}  // namespace qorv
