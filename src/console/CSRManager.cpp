/*
 * Decides from a configuration file whether the console exists, and connects its log to its menu.
 * CreateSingleton builds the manager, and LoadCSRConfig then either connects it to the log reactor
 * or destroys it again. While the menu is open, new messages go from the reactor into a locked
 * queue, and OnFrame hands them to the menu. Older messages come from the reactor's store when the
 * menu opens.
 */
#include "console/CSRManager.h"

#include <utility>

#include "console/CSR.h"
#include "console/CSRCommandProcessor.h"
#include "console/CSRLogReactor.h"
#include "engine/content/Content.h"
#include "engine/net/WebRequest.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "foundation/files/Xml.h"
#include "foundation/text/Fill.h"
#include "foundation/text/Letters.h"
#include "foundation/types/Describe.h"
#include "storage/SecureFile.h"
#include "ui/base/MainUICanvas.h"
#include "ui/console/CSRGui.h"

namespace qorv {

QORV_DESCRIBE(CSRManager) {
  QORV_FIELDS(m_csrUIPrefab);
  QORV_METHODS(CreateSingleton);
}

// Static, so the stored messages outlast a single manager, and the next one continues with the
// same reactor.
Ref<CSRLogReactor> CSRManager::m_csrLogReactor;

CSRManager::CSRManager() = default;
CSRManager::~CSRManager() = default;

// --- Configuration ---

Ref<CSRManager> CSRManager::CreateSingleton() {
  if (HasInstance()) return nullptr;
  CSRManager* manager = nullptr;
  if (!IsSwitchedOn()) {
    manager = SceneObject::New("CSRManager")->Add<CSRManager>();  // without the menu, which takes time to load
  } else if (const Ref<SceneObject> tree = Content::Load<SceneObject>("CSRManager")) {
    manager = SceneObject::Clone(*tree)->Get<CSRManager>();
  }
  // If the console is off, this call destroys the new object again, but it still writes the status
  // message and removes all registered commands.
  if (manager) manager->LoadCSRConfig();
  return manager;
}

static std::optional<std::string> ReadConfig() {
  const std::string path = Folders::Data() + "/" + CSRManager::CSR_CONFIG_FILE_NAME;
  if (path.find("://") != std::string::npos) {  // the file is inside the application package
    const Ref<WebRequest> request = WebRequest::Fetch(path);
    return request->Error().empty() ? std::optional(request->Bytes()) : std::nullopt;
  }
  try {
    return Files::Read(path);
  } catch (const FileError&) {
    // No value means that the file could not be read, which differs from an empty file.
    // LoadCSRConfig reports this as CSRFileExists[No].
    return {};
  }
}

std::optional<CSRManager::CSRConfig> CSRManager::CSRConfig::Read(const std::string& a_xml) {
  XmlDocument document;
  if (!document.Read(a_xml).empty()) return {};
  const XmlNode root = document.Root().Child("Config");
  if (!root) return {};
  const XmlNode enabled = root.Child("Enabled");
  // A missing Enabled element counts as "false". Spaces around the value are ignored, but case
  // matters: " 1 " is on, while "True" is invalid and gives no configuration.
  const std::string value(Trim(enabled ? std::string_view(enabled.InnerText()) : "false"));
  const bool isOn = value == "true" || value == "1";
  if (!isOn && value != "false" && value != "0") return {};
  return CSRConfig{isOn};
}

static bool IsOn(const std::optional<std::string>& a_data) {
  // Each step can end without a value: no file, text that cannot be decoded, or invalid XML. The
  // first two mean off, and the last uses the value of a default CSRConfig.
  const std::optional<std::string> text = a_data ? SecureFile::Decode(*a_data) : std::nullopt;
  return text && CSRManager::CSRConfig::Read(*text).value_or(CSRManager::CSRConfig()).m_enabled;
}

bool CSRManager::IsSwitchedOn() {
  return IsOn(ReadConfig());
}

void CSRManager::LoadCSRConfig() {
  // Reads the file again, since CreateSingleton has kept nothing from its own check.
  const std::optional<std::string> data = ReadConfig();
  m_csrEnabled = IsOn(data);
  CSR::Status(Fill("CSRConfig finished - CSRFileExists[{0}] CSREnabled[{1}] CommandCount[{2}]", data ? "Yes" : "No",
                   m_csrEnabled, m_csrEnabled ? CSRCommandProcessor::CommandMap().size() : 0));
  OnCSRLoaded();
}

void CSRManager::OnCSRLoaded() {
  Owner().SetActive(m_csrEnabled);
  if (!m_csrEnabled) {
    // The command list is static and would otherwise outlive this object.
    CSRCommandProcessor::UnregisterAllCommands();
    Destroy(&Owner());
    return;
  }
  if (Owner().ChildCount() > 0) m_csrButton = Owner().Child(0);
  // Created only once, but each manager must add its own handler below.
  if (!m_csrLogReactor) {
    m_csrLogReactor = New<CSRLogReactor>(250, "LogCSR", LogLevel::None);
    m_csrLogReactor->Activate();
  }
  m_csrLogReactor->m_onLogMessage.Add(this, &CSRManager::OnLogMessage);
}

// --- Messages ---

void CSRManager::ShowSecret(const std::string& a_text) {
  // Goes straight to the reactor and not through the log channel, so the text appears in the
  // console but in no other log. Without a reactor it is dropped.
  if (m_csrLogReactor) m_csrLogReactor->AddLine(Fill("[STAT] {0}: {1}", CSR::SUBSYSTEM, a_text));
}

void CSRManager::OnLogMessage(const std::string& a_msg) {
  if (!m_isShown) return;  // m_csrLogReactor stores the message
  // Runs on the thread that has written the message, so it only queues the text and leaves the
  // menu to OnFrame.
  std::lock_guard lock(m_lock);
  m_newMessages.push_back(a_msg);
}

void CSRManager::OnFrame() {
  std::vector<std::string> messages;
  {
    std::lock_guard lock(m_lock);
    // The swap empties the queue while the lock is held only briefly. Messages written while the
    // menu handles these go into the queue for the next frame.
    messages.swap(m_newMessages);
  }
  for (const std::string& message : messages) {
    // Checked for each message, because the menu may be closed in the meantime. The reactor still
    // has the messages that are skipped.
    if (m_guiBehavior) m_guiBehavior->OnNewMessage(message);
  }
}

// --- Menu ---

void CSRManager::ShowCSRMenu() {
  MainUICanvas* canvas = MainUICanvas::Instance();
  // Does nothing if the menu already exists, so there is at most one.
  if (!m_csrEnabled || m_csrMenu || !m_csrUIPrefab || !canvas) return;
  m_csrMenu = SceneObject::Clone(*m_csrUIPrefab, canvas->DebugTransform().Get());
  m_guiBehavior = m_csrMenu->GetInChildren<CSRGui>(true);
  if (!m_guiBehavior) return;
  m_guiBehavior->OnClose.Add(this, &CSRManager::OnCSRMenuClosed);
  // The stored messages are passed on before m_isShown lets OnLogMessage queue new ones. In the
  // opposite order, a message could be both in the store and in the queue and appear twice.
  m_guiBehavior->PopulateCSRLogs(m_csrLogReactor->Logs());
  m_isShown = true;
}

void CSRManager::OnCSRMenuClosed() {
  CloseMenu();
}

void CSRManager::CloseMenu() {
  m_isShown = false;
  m_guiBehavior = nullptr;
  // The member is null before the object is destroyed, so ShowCSRMenu can create a new menu
  // afterwards.
  Destroy(std::exchange(m_csrMenu, nullptr));
}

void CSRManager::ToggleCSRMenu() {
  CSRMenuIsOn() ? OnCSRMenuClosed() : ShowCSRMenu();
}

void CSRManager::ShowCSRButton(bool a_show) {
  if (m_csrEnabled && m_csrButton) m_csrButton->SetActive(a_show);
}

void CSRManager::OnDestroyed() {
  MonoSingleton::OnDestroyed();
  m_csrButton = nullptr;
  // The menu was placed under the canvas and not under this object, so it has to be removed
  // separately.
  CloseMenu();
}

}  // namespace qorv
