// An HTTP server on a port of this device. The local game server is based on it. Tests use it directly, with their own
// responses and simulated faults:
//
//   Listener listener([](const Listener::Request& a_request) { return Listener::Reply{.body = R"({"status":0})"}; });
//   listener.Disturb({.call = "ProcessBatch", .what = Fault::LoseResponse});
//   ...
//   EXPECT_EQ(listener.Requests("ProcessBatch").size(), 2U);
//
// The callback runs on the listener's threads, several at a time, and may block.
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

// A simulated fault of a call.
struct Fault {
  enum What {
    Delay,         // processes the call after `seconds`, then responds
    Code,          // responds with the HTTP status `code` without processing the call
    Text,          // responds with `text` without processing the call
    Truncate,      // processes the call and closes the connection after `bytes` bytes of the body
    Ignore,        // neither processes the call nor responds
    LoseResponse,  // processes the call and closes the connection without a response
    Hold,          // processes the call and responds after Release
    Refuse,  // responds with `code` as status and `text` as result, such as "ActionBatchFail", without processing the
             // call
    HoldRequest,  // delays the call until Release, so that later calls can overtake it
  };

  std::string call = {};  // end of the path, such as "ProcessBatch" or "CoinService/getBalances"
  What what = Ignore;
  int from = 1;   // the first affected call, counted from now on
  int times = 1;  // number of affected calls in a row
  double seconds = 0;
  int code = 500;
  std::string text = {};
  size_t bytes = 0;
};

class Listener {
 public:
  static constexpr size_t c_maxBytes = 8 << 20;  // maximum size of a request

  struct Request {
    std::string method;
    std::string target;                          // such as "/path?query"
    std::map<std::string, std::string> headers;  // by lower-case name
    std::string body;

    std::string Path() const { return target.substr(0, target.find('?')); }
    std::string Name() const { return Path().substr(Path().rfind('/') + 1); }
    std::string Header(const std::string& a_name) const;
    // Returns the decoded parameters of the query and the form. If a name occurs twice, the last one counts.
    std::map<std::string, std::string> Fields() const;
    bool IsCall(std::string_view a_call) const;  // returns true if `a_call` is the end of the path
  };
  struct Reply {
    std::string status = "200 OK";  // empty: closes the connection without a response
    std::string headers = "";       // lines that end with "\r\n"
    std::string body = "";
    size_t breakAfter = std::string::npos;  // closes the connection after this many bytes of the body
  };
  using Handler = std::function<Reply(const Request&)>;

  // Reads from and writes to a connection. Subclasses add TLS.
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

  // Port 0 chooses a free port. Throws std::runtime_error if the port is in use.
  explicit Listener(Handler a_handler, int a_port = 0, Opener a_open = nullptr);
  ~Listener();
  Listener(const Listener&) = delete;
  Listener& operator=(const Listener&) = delete;

  int Port() const { return m_port; }
  std::string Address(const std::string& a_path = "", const std::string& a_scheme = "http") const;

  void Disturb(Fault a_fault);
  void Release(const std::string& a_call);  // releases the held call that has waited longest, otherwise the next one
  void Reset();                             // clears all faults and recorded requests, and releases held calls

  // Returns the requests with this name in their order, or all requests if it is empty. Only the methods and paths of
  // the latest ones are stored, to save memory.
  std::vector<Request> Requests(const std::string& a_call = "") const;
  // Returns the number of calls since the start, including those that a client has sent but that were not read yet.
  size_t Calls() const;
  // Waits until the call was received `a_times` times since the last Reset. Returns false after ten seconds.
  bool WaitFor(const std::string& a_call, size_t a_times = 1) const;

  static std::string Encode(std::string_view a_text);  // percent-encodes a text for queries and forms

 private:
  struct ActiveFault {
    Fault fault;
    int seen = 0;
  };
  struct Held {
    std::string call;
    bool isReleased = false;
  };
  struct Connection {
    std::thread thread;
    bool isOver = false;
    int socket = -1;
  };

  void Listen();
  bool HandleConnection(Channel& a_channel);  // returns false if there was no valid request
  bool ReadRequest(Channel& a_channel, Request& a_request, Reply& a_refusal) const;
  bool IsCrossSite(const Request& a_request) const;
  std::optional<Fault> NextFault(const Request& a_request);
  Reply ReplyWithFault(const Fault& a_fault, const Request& a_request);
  void WaitFor(double a_seconds);
  void WaitForRelease(const Request& a_request);
  static void Send(Channel& a_channel, const Reply& a_reply);

  Handler m_handler;
  Opener m_open;
  int m_socket = -1;
  int m_port = 0;
  std::thread m_thread;
  std::list<Connection> m_connections;  // used by the listening thread only

  mutable std::mutex m_lock;
  mutable std::condition_variable m_changed;
  bool m_isStopping = false;
  size_t m_calls = 0;
  std::deque<Request> m_requests;
  std::vector<ActiveFault> m_faults;
  std::list<Held> m_held;
  std::vector<std::string> m_releasedAhead;
};

}  // namespace qorv
