#include "store/shop/purchases/RMTPurchasePrompt.h"

#include "assets/AssetCacher.h"
#include "client/input/InputManager.h"
#include "client/ports/TownScreensPort.h"
#include "client/town/TownClientManager.h"
#include "engine/scene/Scenes.h"
#include "engine/screen/Picture.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "simulation/economy/safes/PayThroughManager.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "ui/base/GameSettings.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/hud/ResourceSettings.h"
#include "ui/shop/ShopShelf.h"

namespace qorv {

QORV_DESCRIBE_ENUM(RMTPurchasePrompt::QueryType) {
  QORV_MEMBERS(RMTPurchasePrompt::QueryType, NOT_ENOUGH_RMT, NEED_RESOURCES);
}
QORV_DESCRIBE_STRUCT(RMTPurchasePrompt::Row) {
  type.In<RMTPurchasePrompt>();
  QORV_FIELDS(Object, Value, Icon);
}
QORV_DESCRIBE(RMTPurchasePrompt) {
  type.Implements<IQorvUIFocus>();
  QORV_FIELDS(m_LabelTextField, m_promptTextField, m_rows, m_buttonTextField, m_costCurrencyIcon);
  QORV_METHODS(ClickedOnOKButton, ClickedOnCancelButton);
}

using Category = ShopShelf;

RMTPurchasePrompt::RMTPurchasePrompt() = default;
RMTPurchasePrompt::~RMTPurchasePrompt() = default;

static int32_t Balance(Enums::RTYPE a_type) {
  const PlayerData* player = PlayerData::Current();
  return player ? player->Info->GetResourceBalance(a_type) : 0;
}
static void OpenShop(Category a_category, const std::string& a_accessPoint) {
  TownScreensPort::Get().OpenShop(a_category, a_accessPoint);
}

// --- Queries ---

void RMTPurchasePrompt::QueryPurchaseNormal(RTYPE a_type, int32_t a_cost, const std::string& a_accessPoint,
                                            const NormalCallback& a_willCost, const std::function<void()>& a_decline) {
  if (Balance(a_type) >= a_cost) {
    if (a_willCost) a_willCost(a_type, a_cost);
    return;
  }
  if (a_type == RTYPE::TP) OpenShop(Category::ToiletPaper, a_accessPoint);
  if (a_decline) a_decline();
}

void RMTPurchasePrompt::QueryPurchasePayThrough(RTYPE a_primaryCostType, int32_t a_primaryCost,
                                                bool a_hasPayThroughMinimum, const std::string& a_accessPoint,
                                                PayThroughCallback a_payThrough, const NormalCallback& a_normal,
                                                std::function<void()> a_decline) {
  const Ref<PayThroughTemplate> rule = PayThroughManager::Find(a_primaryCostType);
  if (!rule || Balance(a_primaryCostType) >= a_primaryCost) {
    QueryPurchaseNormal(a_primaryCostType, a_primaryCost, a_accessPoint, a_normal, a_decline);
    return;
  }
  const int32_t have = Balance(rule->m_primaryResourceType);
  const int32_t missing = a_primaryCost - have;
  const int32_t price = rule->GetResourceCost(missing, a_hasPayThroughMinimum);
  const auto onAccepted = [=, payThrough = std::move(a_payThrough)](int32_t) {
    const RTYPE type = rule->m_secondaryResourceType;
    if (Balance(type) >= price) {
      if (payThrough) payThrough(*rule, have, price);
      return;
    }
    OpenShop(type == RTYPE::TP ? Category::ToiletPaper : Category::Gold, a_accessPoint);
    if (a_decline) a_decline();
  };
  QueryToPurchaseResources(price, rule->m_secondaryResourceType, QueryType::NEED_RESOURCES, onAccepted, a_accessPoint,
                           {{rule->m_primaryResourceType, missing}}, a_decline);
}

// --- Prompt ---

namespace {

struct Words {
  Ref<LocalizationText> title;
  Ref<LocalizationText> prompt;
};

Words WordsFor(RMTPurchasePrompt::QueryType a_queryType, Enums::RTYPE a_missing) {
  if (a_queryType == RMTPurchasePrompt::QueryType::NOT_ENOUGH_RMT) {
    return {New<LocalizationText>("HUD", "Message_Need_More_RMT_Heading"),
            New<LocalizationText>("HUD", "Message_Need_More_RMT_Prompt")};
  }
  const QorvUISettings& settings = GameSettings::Screens();
  if (a_missing == Enums::RTYPE::DUST) return {settings.NeedMoreDustTitleText(), settings.NeedMoreDustPromptText()};
  if (a_missing == Enums::RTYPE::GOLD) return {settings.NeedMoreGoldTitleText(), settings.NeedMoreGoldPromptText()};
  return {};
}

void ShowAmount(const Ref<Visual>& a_text, const Ref<Picture>& a_icon, int32_t a_amount, Enums::RTYPE a_type) {
  LocSettings::Current().SetAsNumberText(a_text, a_amount, false);
  SpriteDisplayData::UpdateImage(a_icon, GameSettings::Resources().GetResourceIcon(a_type, true));
}

}  // namespace

RMTPurchasePrompt* RMTPurchasePrompt::QueryToPurchaseResources(int32_t a_cost, RTYPE a_costType, QueryType a_queryType,
                                                               AcceptPurchase a_accept,
                                                               const std::string& a_accessPoint,
                                                               const std::vector<Missing>& a_missing,
                                                               std::function<void()> a_reject) {
  const int32_t id = GameSettings::Screens().RMTPurchasePromptTID();
  SceneObject* canvas = Scenes::FindTag(MainUICanvas::c_tag);
  auto* prompt = canvas ? AssetCacher::Get().InstantiateComponent<RMTPurchasePrompt>(id, canvas) : nullptr;
  if (!prompt) return nullptr;
  prompt->m_accessPoint = a_accessPoint;
  prompt->del_AcceptPurchase = std::move(a_accept);
  prompt->del_RejectPurchase = std::move(a_reject);
  prompt->m_RMTCost = a_cost;
  prompt->m_RMTCostType = a_costType;
  prompt->ShowMissing(a_missing);
  const Words words = WordsFor(a_queryType, a_missing.empty() ? RTYPE::NONE : a_missing.front().type);
  UIUtils::SetText(prompt->m_LabelTextField, words.title);
  UIUtils::SetText(prompt->m_promptTextField, words.prompt);
  ShowAmount(prompt->m_buttonTextField, prompt->m_costCurrencyIcon, a_cost, a_costType);
  if (!prompt->CanPay() && prompt->m_buttonTextField) prompt->m_buttonTextField->SetColor(Color(1, 0.3f, 0.25f, 1));
  return prompt;
}

void RMTPurchasePrompt::ShowMissing(const std::vector<Missing>& a_missing) {
  for (size_t i = 0; i < m_rows.size(); ++i) {
    const bool isShown = i < a_missing.size() && a_missing[i].type != RTYPE::NONE;
    UIUtils::SetActive(m_rows[i].Object, isShown);
    if (isShown) ShowAmount(m_rows[i].Value, m_rows[i].Icon, a_missing[i].amount, a_missing[i].type);
  }
}

bool RMTPurchasePrompt::CanPay() const {
  return Balance(m_RMTCostType) >= m_RMTCost;
}

void RMTPurchasePrompt::ClickedOnOKButton() {
  if (!CanPay()) {
    if (m_RMTCostType == RTYPE::GOLD) OpenShop(Category::Gold, m_accessPoint);
    if (m_RMTCostType == RTYPE::DUST) OpenShop(Category::Dust, m_accessPoint);
    if (m_RMTCostType == RTYPE::TP) OpenShop(Category::ToiletPaper, m_accessPoint);
    ClickedOnCancelButton();
    return;
  }
  const AcceptPurchase accept = std::exchange(del_AcceptPurchase, nullptr);
  del_RejectPurchase = nullptr;
  Destroy(&Owner());
  if (accept) accept(m_RMTCost);
}

void RMTPurchasePrompt::ClickedOnCancelButton() {
  del_AcceptPurchase = nullptr;
  const auto reject = std::exchange(del_RejectPurchase, nullptr);
  Destroy(&Owner());
  if (reject) reject();
}

// Closes the prompt after a reload: the balance may have changed, and the screen that opened the prompt may be closed.
void RMTPurchasePrompt::OnCreated() {
  if (TownClientManager* town = TownClientManager::Instance()) {
    town->OnPlayerReloadedEvent.Add(this, &RMTPurchasePrompt::ClickedOnCancelButton);
  }
}
void RMTPurchasePrompt::OnEnabled() {
  if (InputManager::HasInstance()) InputManager::Instance()->GiveFocus(this);
}
void RMTPurchasePrompt::OnDisabled() {
  if (InputManager::HasInstance()) InputManager::Instance()->UIClosed(this);
}

}  // namespace qorv
