#pragma once
#include <memory>

namespace quillon {

/// Tells tasks to stop. An empty token never does.
class Token {
 public:
  Token() = default;
  bool IsCancelled() const { return cancelled_ && *cancelled_; }

 private:
  friend class TokenSource;
  explicit Token(std::shared_ptr<const bool> cancelled) : cancelled_(std::move(cancelled)) {}
  std::shared_ptr<const bool> cancelled_;
};

/// Hands out tokens and cancels them: on order, when the next ones take their place, or when it ends itself.
class TokenSource {
 public:
  TokenSource() = default;
  TokenSource(const TokenSource&) = delete;
  TokenSource& operator=(const TokenSource&) = delete;
  ~TokenSource() { Cancel(); }

  Token Get() const { return Token(cancelled_); }
  void Cancel() { *cancelled_ = true; }
  /// Cancels what was handed out so far and begins anew.
  Token Renew() {
    Cancel();
    cancelled_ = std::make_shared<bool>(false);
    return Get();
  }

 private:
  std::shared_ptr<bool> cancelled_ = std::make_shared<bool>(false);
};

}  // namespace quillon
