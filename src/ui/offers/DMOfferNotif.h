// The badge on the town's shop button, with the remaining time of the offer that expires first. Tapping it opens the
// shop.
#pragma once

#include <vector>

#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"
#include "foundation/time/DateTime.h"

namespace qorv {

class DMOfferGroup;
class Item;
class Visual;

class DMOfferNotif final : public Component {
  QORV_TYPE(DMOfferNotif, Component)
 public:
  // An item of the shop and its group of offers.
  struct Candidate {
    Ref<Item> item;
    Ref<DMOfferGroup> group;
    bool isOffered = false;  // the group is enabled and the player has bought nothing of it
  };
  struct Choice {
    Ref<Item> offer;  // null if no offer expires
    DateTime expiration;
  };
  // a_candidates must be in the order of the catalog. Only the first available item of each group is considered.
  static Choice FindNextToEnd(const std::vector<Candidate>& a_candidates, DateTime a_now);

  DMOfferNotif();
  ~DMOfferNotif() override;

  void Init(DateTime a_expiration, Ref<Item> a_offer);
  void TimerIsShowing(bool a_show);  // hides the badge while the timer of an event takes its place

  // Called by name from the .tree file.
  void OnClicked();

  void OnCreated() override;
  void OnEnabled() override;

 private:
  Routine CountDownCR();

  Ref<Visual> m_timeText;  // set by the .tree file

  DateTime m_expiration;
  Ref<Item> m_offer;
};

}  // namespace qorv
