// The console of the customer service. A file in the program's data folder switches it on; without one this manager
// takes all commands and itself away as soon as it was made. So who only asks begins with HasInstance: the next call
// of Instance would make it again.
//
// It opens the menu (CSRGui), and hands it what is said on the channel "CSR".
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
  // <Config><Enabled>true</Enabled></Config>, plain or enciphered.
  static constexpr const char* CSR_CONFIG_FILE_NAME = "CSRConfig.xml";
  struct CSRConfig {
    bool m_enabled = false;
    static std::optional<CSRConfig> Read(const std::string& a_xml);  // none for another kind of file
  };

  CSRManager();
  ~CSRManager() override;

  // How the first use of Instance makes it: from the tree "CSRManager", which holds the commands, too.
  static Ref<CSRManager> CreateSingleton();

  // By the file alone, for who asks before the game is there.
  static bool IsSwitchedOn();

  // For what nobody but the reader of the console may know: the channel "CSR" also reaches files and servers.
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

  static Ref<CSRLogReactor> m_csrLogReactor;  // outlives every manager

  Ref<SceneObject> m_csrUIPrefab;  // set in the tree
  Ref<SceneObject> m_csrButton;
  Ref<SceneObject> m_csrMenu;
  Ref<CSRGui> m_guiBehavior;
  bool m_csrEnabled = false;

  // Lines are written on any thread, and shown on the main one.
  std::mutex m_lock;
  std::vector<std::string> m_newMessages;
  std::atomic<bool> m_isShown{false};
};

}  // namespace qorv
