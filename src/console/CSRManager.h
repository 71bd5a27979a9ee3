// The console for customer support. A file in the program's data folder enables it. Without that file, the manager
// unregisters all commands and destroys itself as soon as it has been created. Check HasInstance before you call
// Instance, which would create it again.
//
// Opens the menu (CSRGui) and passes the messages of the log channel "CSR" to it.
#pragma once

#include <atomic>
#include <mutex>
#include <optional>
#include <string>
#include <vector>

#include "platform/instances/Singleton.h"

namespace qorv {

class CSRGui;
class CSRLogReactor;

class CSRManager final : public MonoSingleton<CSRManager> {
  QORV_TYPE(CSRManager, MonoSingleton<CSRManager>)
 public:
  // Contains <Config><Enabled>true</Enabled></Config>, plain or encrypted.
  static constexpr const char* CSR_CONFIG_FILE_NAME = "CSRConfig.xml";
  struct CSRConfig {
    bool m_enabled = false;
    static std::optional<CSRConfig> Read(const std::string& a_xml);  // empty if the text has another format
  };

  CSRManager();
  ~CSRManager() override;

  // Called by the first call of Instance. If the console is enabled, loads the tree "CSRManager", which also contains
  // CSRCommands.
  static Ref<CSRManager> CreateSingleton();

  // Reads the file that enables the console. Can be called before the game is loaded.
  static bool IsSwitchedOn();

  // Shows a text only in the console. Use it for secrets, since messages on the channel "CSR" are also written to files
  // and sent to servers.
  static void ShowSecret(const std::string& a_text);

  void LoadCSRConfig();
  bool CSREnabled() const { return m_csrEnabled; }

  void ShowCSRMenu();
  void ToggleCSRMenu();
  void ShowCSRButton(bool a_show);
  bool CSRMenuIsOn() const { return static_cast<bool>(m_csrMenu); }
  const Ref<SceneObject>& CsrMenu() const { return m_csrMenu; }

  bool DestroyGameObjectOnQuit() const override { return true; }
  void OnFrame() override;
  void OnDestroyed() override;

 private:
  void OnCSRLoaded();
  void OnCSRMenuClosed();
  void CloseMenu();
  void OnLogMessage(const std::string& a_msg);

  static Ref<CSRLogReactor> m_csrLogReactor;  // kept when the manager is destroyed

  Ref<SceneObject> m_csrUIPrefab;  // set by the .tree file
  Ref<SceneObject> m_csrButton;
  Ref<SceneObject> m_csrMenu;
  Ref<CSRGui> m_guiBehavior;
  bool m_csrEnabled = false;

  // Messages are written on any thread and shown on the main thread.
  std::mutex m_lock;
  std::vector<std::string> m_newMessages;
  std::atomic<bool> m_isShown{false};
};

}  // namespace qorv
