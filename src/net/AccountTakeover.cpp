#include "net/AccountTakeover.h"

#include <string>

#include "engine/screen/text/MarkUp.h"
#include "localisation/LocalizationText.h"
#include "localisation/MadlibBlock.h"
#include "net/Account.h"
#include "net/PersistManager.h"
#include "net/QVServiceClient.h"
#include "net/ServerActionManager.h"
#include "net/ports/MessageBoxPort.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/ports/ClientPort.h"
#include "simulation/ports/LoginPort.h"
#include "simulation/town/TownData.h"

namespace qorv {

void AccountTakeover::Begin(const Texts& a_texts) {
  const LoginPort& login = LoginPort::Get();
  // Instead of returning to his previous account, the player may have signed in to a third one.
  const bool isAgreed = Account::IsToBeChosen ? login.IsPreviousAccount() : IsAgreed;
  if (!login.IsAuthenticated()) {
    const bool isAnother = login.HandleID().empty() || login.HandleID() != login.StoredHandleID();
    LoadTown(isAnother, isAnother);
  } else if (isAgreed) {
    Confirm();
  } else {
    RequestNewTown(a_texts);
  }
}

void AccountTakeover::RequestNewTown(const Texts& a_texts) {
  Account::IsToBeChosen = true;
  LoginPort::Get().KeepPreviousLogin();
  const auto onTown = [a_texts](const QVServiceClient::ServiceResponse* a_response) {
    if (!a_response || a_response->StatusCode != 0) {
      ShowLoginFailure(a_texts);
    } else {
      Choose(a_texts, a_response->Get<Ref<TownData>>().Get());
    }
  };
  const bool isSent = QVServiceClient::Request("PlayerDataStore/GetPlayerTownInfo",
                                               {{"a_playerHandleID", Value(LoginPort::Get().HandleID())}}, onTown);
  if (!isSent) ShowLoginFailure(a_texts);
}

void AccountTakeover::ShowLoginFailure(const Texts& a_texts) {
  MessageBoxPort::Box box;
  box.text = a_texts.loginFailure;
  box.hasCloseButton = false;  // the player must confirm: the shown town does not belong to the signed-in account
  box.onOK = &GoBack;
  MessageBoxPort::Get().QorvOK(std::move(box));
}

void AccountTakeover::Choose(const Texts& a_texts, const TownData* a_town) {
  MessageBoxPort::Box box;
  box.text = a_texts.newIsEmpty;
  box.arguments = New<MadlibBlock>();
  const auto tell = [&box](const std::string& a_which, const TownData& a_told) {
    const std::string& name = a_told.TownName;  // empty until the player has chosen one
    box.arguments->AddArg(a_which + "_TOWN_NAME",
                          name.empty() ? LocalizationText("HUD", "DefaultTownName").Text() : EscapeTags(name));
    box.arguments->AddArg(a_which + "_TOWN_LEVEL", a_told.XP ? a_told.XP->Level() : 0);
  };
  if (a_town) {
    box.text = a_texts.newIsValid;
    tell("NEW", *a_town);
    if (const TownData* present = PersistManager::GetPlayerTownData()) {
      box.text = a_texts.bothAreValid;
      tell("OLD", *present);
    }
  }
  box.onOK = &Confirm;
  box.onNo = &GoBack;
  box.isFinal = true;  // the present town may be lost for good
  MessageBoxPort::Get().QorvYesNo(std::move(box));
}

void AccountTakeover::Confirm() {
  LoginPort::Get().ConfirmLogin();
  LoadTown(false, true);
}
// Resets the batch number only now: while the player chooses, another device may be playing the new town.
void AccountTakeover::LoadTown(bool a_forceNew, bool a_forceTransition) {
  Account::IsToBeChosen = false;
  if (ServerActionManager* actions = ServerActionManager::Instance()) actions->ResetBatchCounter();
  ClientPort& client = ClientPort::Get();
  if (client.GameInitialized()) client.ReloadPlayerData(a_forceNew, a_forceTransition);
}
void AccountTakeover::GoBack() {
  IsAgreed = true;
  LoginPort::Get().RevertToPreviousLogin();
}

}  // namespace qorv
