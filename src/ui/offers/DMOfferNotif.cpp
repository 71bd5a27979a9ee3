#include "ui/offers/DMOfferNotif.h"

#include <set>
#include <utility>

#include "engine/screen/Visual.h"
#include "foundation/text/Numbers.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "net/TimeUtility.h"
#include "store/catalog/Item.h"
#include "store/offers/DMOfferGroup.h"
#include "store/offers/DMOfferManager.h"
#include "ui/base/Screens.h"
#include "ui/events/TieredSpenderEventTimer.h"
#include "ui/hud/TownHUDUI.h"

namespace qorv {

QORV_DESCRIBE(DMOfferNotif) {
  QORV_FIELDS(m_timeText);
  QORV_METHODS(OnClicked);
}

DMOfferNotif::DMOfferNotif() = default;
DMOfferNotif::~DMOfferNotif() = default;

// Returns nullopt if the time is not a number, is negative or is after the year 9999.
static std::optional<DateTime> EndOf(const Item& a_item) {
  static const DateTime s_epoch(1970, 1, 1, DateTimeKind::Utc);
  int64_t milliseconds = 0;
  if (!TryParse(a_item.expireTime, milliseconds)) return std::nullopt;
  static const double s_last = (DateTime(9999, 12, 31, DateTimeKind::Utc) - s_epoch).TotalMilliseconds();
  if (milliseconds < 0 || static_cast<double>(milliseconds) > s_last) return std::nullopt;
  return s_epoch + TimeSpan::FromMilliseconds(static_cast<double>(milliseconds));
}

DMOfferNotif::Choice DMOfferNotif::FindNextToEnd(const std::vector<Candidate>& a_candidates, DateTime a_now) {
  Choice next;
  std::set<const DMOfferGroup*> seen;
  for (const Candidate& candidate : a_candidates) {
    if (candidate.item->availability() == Item::Availability::NotAvailable) continue;
    if (!seen.insert(candidate.group.Get()).second || !candidate.isOffered) continue;
    const std::optional<DateTime> end = EndOf(*candidate.item);
    const bool isNext = end && *end > a_now && (!next.offer || *end < next.expiration);
    if (isNext) next = {candidate.item, *end};
  }
  return next;
}

void DMOfferNotif::Init(DateTime a_expiration, Ref<Item> a_offer) {
  m_expiration = a_expiration;
  m_offer = std::move(a_offer);
}

void DMOfferNotif::TimerIsShowing(bool a_show) {
  Owner().SetActive(!a_show && m_offer);
}

void DMOfferNotif::OnCreated() {
  TieredSpenderEventTimer::OnShowTieredSpenderTimer.Add(this, &DMOfferNotif::TimerIsShowing);
}
void DMOfferNotif::OnEnabled() {
  Start(CountDownCR());
}

Routine DMOfferNotif::CountDownCR() {
  while (m_offer) {
    const TimeSpan rest = m_expiration - TimeUtility::Server() - DMOfferManager::CSRDMTimeAdjustment();
    if (rest <= TimeSpan()) {
      m_offer = nullptr;
      if (TownHUDUI* town = Screens::TownHUD()) town->SetDMOfferNotif();  // shows the next offer, or hides the badge
      continue;
    }
    LocSettings::Current().FormatWithTime(m_timeText, rest);
    co_await Seconds(1);
  }
}

void DMOfferNotif::OnClicked() {
  if (TownHUDUI* town = Screens::TownHUD()) town->OnOpenShop();
}

}  // namespace qorv
