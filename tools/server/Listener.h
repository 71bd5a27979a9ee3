// Hears HTTP on a port of this device, and answers as it is told. The server of the game stands on it; tests use it
// alone, with answers of their own, and disturb single calls:
//
//   Listener listener([](const Listener::Request& a_request) { return Listener::Reply{.body = R"({"status":0})"}; });
//   listener.Disturb({.call = "ProcessBatch", .what = Fault::LoseAnswer});
//   ...
//   EXPECT_EQ(listener.Asked("ProcessBatch").size(), 2U);
//
// The answering function runs on the threads of the listener, several at a time, and may wait.
#pragma once

#include <condition_variable>
#include <cstdint>
#include <deque>
#include <functional>
#include <list>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>
#include <thread>
#include <vector>

namespace qorv {

// What goes wrong with a call.
struct Fault {
  enum What {
    Wait,        // is answered after so many seconds
    Code,        // gets an HTTP code, and is not carried out
    Text,        // gets this text, and is not carried out
    Break,       // the connection ends after so many bytes of the answer
    Silence,     // is never answered, nor carried out
    LoseAnswer,  // is carried out, and the connection ends without an answer
    Hold,        // is carried out, and answered once it is released
    Refuse,      // is not carried out; the reply has the code as its status, and the text as result ("ActionBatchFail")
    Detour,      // gets there once it is released: later calls may overtake it
  };

  std::string call = {};  // the end of its path: "ProcessBatch", "CoinService/getBalances"
  What what = Silence;
  int from = 1;   // the first time that counts, from now on
  int times = 1;  // so often in a row
  double seconds = 0;
  int code = 500;
  std::string text = {};
  size_t bytes = 0;
};

class Listener {
 public:
  static constexpr size_t c_mostBytes = 8 << 20;  // of a request

  struct Request {
    std::string method;
    std::string target;                          // "/path?query"
    std::map<std::string, std::string> headers;  // by lower-case name
    std::string body;

    std::string Path() const { return target.substr(0, target.find('?')); }
    std::string Name() const { return Path().substr(Path().rfind('/') + 1); }
    std::string Header(const std::string& a_name) const;
    // Those of the address and of the form, decoded; the last of one name counts.
    std::map<std::string, std::string> Fields() const;
    bool IsCall(std::string_view a_call) const;  // names the end of the path
  };
  struct Reply {
    std::string status = "200 OK";  // empty: the connection ends without an answer
    std::string headers = "";       // lines that end with "\r\n"
    std::string body = "";
    size_t breakAfter = std::string::npos;  // the connection ends after so many bytes of the body
  };
  using Answer = std::function<Reply(const Request&)>;

  // What is read from and written to a connection; TLS puts itself in between.
  class Channel {
   public:
    explicit Channel(int a_socket) : m_socket(a_socket) {}
    virtual ~Channel();
    virtual long Read(char* a_bytes, size_t a_size);
    virtual long Write(const char* a_bytes, size_t a_size);

   protected:
    int m_socket;
  };
  using Opener = std::function<std::unique_ptr<Channel>(int a_socket)>;

  // A free port for 0. Throws std::runtime_error when the port is taken.
  explicit Listener(Answer a_answer, int a_port = 0, Opener a_open = nullptr);
  ~Listener();
  Listener(const Listener&) = delete;
  Listener& operator=(const Listener&) = delete;

  int Port() const { return m_port; }
  std::string Address(const std::string& a_path = "", const std::string& a_scheme = "http") const;

  void Disturb(Fault a_fault);
  void Release(const std::string& a_call);  // the held one that waits longest, else the next one
  void Forget();                            // all faults, and what was asked; held calls go on

  // What was asked, in its order; all without a name. Of very many the first are forgotten.
  std::vector<Request> Asked(const std::string& a_call = "") const;
  // Calls that are on their way to the answering function, or have reached it since the start. Counts whatever a client
  // has sent, also when nobody has read it yet.
  size_t Calls() const;
  // Waits until a call was held, asked or answered so often. False after ten seconds.
  bool WaitFor(const std::string& a_call, size_t a_times = 1) const;

  static std::string Encode(std::string_view a_text);  // for addresses and forms

 private:
  struct Disturbance {
    Fault fault;
    int seen = 0;
  };
  struct Held {
    std::string call;
    bool isReleased = false;
  };
  struct Conversation {
    std::thread thread;
    bool isOver = false;
    int socket = -1;
  };

  void Listen();
  bool Converse(Channel& a_channel);  // whether the answering function was asked
  bool ReadRequest(Channel& a_channel, Request& a_request, Reply& a_refusal) const;
  bool IsForeign(const Request& a_request) const;
  std::optional<Fault> NextFault(const Request& a_request);
  Reply Disturbed(const Fault& a_fault, const Request& a_request);
  void WaitFor(double a_seconds);
  void WaitForRelease(const Request& a_request);
  static void Send(Channel& a_channel, const Reply& a_reply);

  Answer m_answer;
  Opener m_open;
  int m_socket = -1;
  int m_port = 0;
  std::thread m_thread;
  std::list<Conversation> m_conversations;  // of the listening thread

  mutable std::mutex m_lock;
  mutable std::condition_variable m_changed;
  bool m_ends = false;
  size_t m_calls = 0;
  std::deque<Request> m_asked;
  std::vector<Disturbance> m_faults;
  std::list<Held> m_held;
  std::vector<std::string> m_releasedAhead;
};

}  // namespace qorv
