#include "ui/base/UIPrefab.h"

#include "engine/animation/Animator.h"
#include "engine/content/ContentCheck.h"
#include "engine/content/TemplateObject.h"
#include "foundation/types/Describe.h"
#include "ui/base/UIManager.h"

namespace qorv {

QORV_DESCRIBE_ENUM(UIState) {
  QORV_MEMBERS(UIState, Opening, Open, Closing, Closed);
}

QORV_DESCRIBE(UIPrefab) {
  QORV_FIELDS(m_parentTag, m_priority, m_modalTID, m_allowMultiple, m_exclusive, m_destroyOnClose, m_animator);
  type.Method("OnOpenBegin", &Self::OnOpenBegin).With(New<AwaitedCall>());
  type.Method("OnOpenComplete", &Self::OnOpenComplete).With(New<AwaitedCall>());
  type.Method("OnCloseComplete", &Self::OnCloseComplete).With(New<AwaitedCall>());
  QORV_METHODS(CloseSelf, OpenUI, CloseUI, ToggleUI, PushUI, PopUI);
}

namespace {

const NameHash c_show = "bShow";

UIManager* ExistingManager() {
  return UIManager::HasInstance() ? UIManager::Instance() : nullptr;
}

}  // namespace

UIPrefab::UIPrefab() = default;
UIPrefab::~UIPrefab() = default;

void UIPrefab::OnCreated() {
  m_tid = TemplateID::IdOf(Get<TemplateID>());
}

void UIPrefab::OnEnabled() {
  ApplyOpen();
}

void UIPrefab::OnDisabled() {
  SetState(UIState::Closed);
  const Event<> toTell = std::exchange(OnKill, {});
  toTell.Raise();
  if (UIManager* manager = ExistingManager()) manager->ReleaseUI(this, true);
}

void UIPrefab::SetState(UIState a_state) {
  if (m_state == a_state) return;
  m_state = a_state;
  OnStateChange.Raise(a_state);
}

void UIPrefab::ApplyOpen() {
  if (UIManager* manager = ExistingManager()) manager->SortUI(*this);
  if (!m_animator || !m_animator->Ready()) {
    SetState(UIState::Open);
  } else if (!m_animator->GetBool(c_show)) {
    // If the screen was closed in this same frame, the animator must process that first, or it would not reopen.
    if (m_state == UIState::Closing) m_animator->Advance(0);
    if (!Running()) return;
    SetState(UIState::Opening);
    m_bShown = false;
    m_animator->Set(c_show, true);
  }
  OnShow.Raise(true);
}

void UIPrefab::CloseSelf() {
  if (Running()) OnShow.Raise(false);
  if (m_animator && m_animator->Ready()) {
    m_animator->Set(c_show, false);
    if (m_bShown) {
      SetState(UIState::Closing);
      return;  // the clip calls OnCloseComplete
    }
  }
  OnCloseComplete();
}

void UIPrefab::OnOpenBegin() {
  m_bShown = true;
}

void UIPrefab::OnOpenComplete() {
  SetState(UIState::Open);
}

void UIPrefab::OnCloseComplete() {
  const bool wasOpenedAgain = m_animator && m_animator->Ready() && m_animator->GetBool(c_show);
  if (!Running() || wasOpenedAgain) return;
  if (m_destroyOnClose) {
    Destroy(&Owner());
  } else {
    Owner().SetActive(false);
  }
}

void UIPrefab::OpenUI(int32_t a_tid) {
  if (UIManager* manager = UIManager::Instance()) manager->OpenUI(a_tid);
}
void UIPrefab::CloseUI(int32_t a_tid) {
  if (UIManager* manager = UIManager::Instance()) manager->CloseUI(a_tid);
}
void UIPrefab::ToggleUI(int32_t a_tid) {
  UIManager* manager = UIManager::Instance();
  if (!manager) return;
  if (manager->IsOpen(a_tid)) {
    manager->CloseUI(a_tid);
  } else {
    manager->OpenUI(a_tid);
  }
}
void UIPrefab::PushUI(int32_t a_tid) {
  if (UIManager* manager = UIManager::Instance()) manager->PushUI(a_tid);
}
void UIPrefab::PopUI() {
  if (UIManager* manager = UIManager::Instance()) manager->PopUI();
}

}  // namespace qorv
