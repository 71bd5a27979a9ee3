// The badge on the town's shop button that counts down the offer that ends first. A tap opens the shop there.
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
  // An item of the shop, with the group of offers to which it belongs.
  struct Candidate {
    Ref<Item> item;
    Ref<DMOfferGroup> group;
    bool isOffered = false;  // the group is switched on, and nothing of it was bought
  };
  struct Choice {
    Ref<Item> offer;  // none: nothing ends
    DateTime expiration;
  };
  // In the order of the catalog. Only the first available item of a group counts.
  static Choice FindNextToEnd(const std::vector<Candidate>& a_candidates, DateTime a_now);

  DMOfferNotif();
  ~DMOfferNotif() override;

  void Init(DateTime a_expiration, Ref<Item> a_offer);
  void TimerIsShowing(bool a_show);  // of the event that takes its place

  // Called by name.
  void OnClicked();

  void OnCreated() override;
  void OnDestroyed() override;
  void OnEnabled() override;

 private:
  Routine CountDownCR();

  Ref<Visual> m_timeText;  // set in the tree

  DateTime m_expiration;
  Ref<Item> m_offer;
};

}  // namespace qorv
