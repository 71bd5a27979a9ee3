// Checks whether the player has enough resources for a purchase. If not, opens the shop, or asks whether to pay for
// missing gold or dust with TP.
//
//   RMTPurchasePrompt::QueryPurchasePayThrough(Enums::RTYPE::GOLD, cost, true, "UnitUpgrade", onPaidThrough, onPaid,
//                                              onDeclined);
#pragma once

#include <functional>
#include <string>

#include "client/input/IQorvUIFocus.h"
#include "engine/scene/Component.h"
#include "foundation/events/Event.h"
#include "foundation/types/Enums.h"

namespace qorv {

class PayThroughTemplate;
class Picture;
class Visual;

class RMTPurchasePrompt final : public Component, public IQorvUIFocus {
  QORV_TYPE(RMTPurchasePrompt, Component)
 public:
  using RTYPE = Enums::RTYPE;
  enum class QueryType : int32_t { NOT_ENOUGH_RMT, NEED_RESOURCES };
  using NormalCallback = std::function<void(RTYPE, int32_t)>;
  using PayThroughCallback = std::function<void(PayThroughTemplate&, int32_t, int32_t)>;
  using AcceptPurchase = std::function<void(int32_t)>;

  struct Missing {
    RTYPE type = RTYPE::NONE;
    int32_t amount = 0;
  };

  // The UI elements for one missing resource.
  struct Row {
    QORV_STRUCT(Row)
    Ref<SceneObject> Object;
    Ref<Visual> Value;
    Ref<Picture> Icon;
  };

  RMTPurchasePrompt();
  ~RMTPurchasePrompt() override;

  // Calls a_willCost immediately if the player has enough. Otherwise, opens the shop if TP is missing, and calls
  // a_decline. Both may be null.
  static void QueryPurchaseNormal(RTYPE a_type, int32_t a_cost, const std::string& a_accessPoint,
                                  const NormalCallback& a_willCost, const std::function<void()>& a_decline);
  // Like QueryPurchaseNormal, but offers to pay for missing resources with another resource.
  static void QueryPurchasePayThrough(RTYPE a_primaryCostType, int32_t a_primaryCost, bool a_hasPayThroughMinimum,
                                      const std::string& a_accessPoint, PayThroughCallback a_payThrough,
                                      const NormalCallback& a_normal, std::function<void()> a_decline);
  // Shows up to three missing resources. Returns null if the prompt cannot be created; no callback is called in this
  // case.
  static RMTPurchasePrompt* QueryToPurchaseResources(int32_t a_cost, RTYPE a_costType, QueryType a_queryType,
                                                     AcceptPurchase a_accept, const std::string& a_accessPoint,
                                                     const std::vector<Missing>& a_missing,
                                                     std::function<void()> a_reject);

  void CloseUI(bool /*a_force*/) override { ClickedOnCancelButton(); }

  // Called by name from the .tree file.
  void ClickedOnOKButton();
  void ClickedOnCancelButton();

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void ShowMissing(const std::vector<Missing>& a_missing);
  bool CanPay() const;

  // Set by the .tree file.
  Ref<Visual> m_LabelTextField;
  Ref<Visual> m_promptTextField;
  std::vector<Row> m_rows;
  Ref<Visual> m_buttonTextField;
  Ref<Picture> m_costCurrencyIcon;

  AcceptPurchase del_AcceptPurchase;
  std::function<void()> del_RejectPurchase;
  int32_t m_RMTCost = 0;
  RTYPE m_RMTCostType = RTYPE::NONE;
  std::string m_accessPoint;
};

QORV_ENUM(RMTPurchasePrompt::QueryType)

}  // namespace qorv
