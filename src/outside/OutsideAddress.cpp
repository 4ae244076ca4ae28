/*
 * Starts xdg-open with the address and waits for its end without holding up the frames. If it
 * can't be started or reports an error, a window shows the address with buttons to copy it or to
 * close. When another outside window is in front by then, nothing is shown, because a second one
 * can't be opened.
 */
#include "outside/OutsideAddress.h"

#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/Run.h"
#include "engine/ui/Text.h"
#include "engine/ui/controls/Button.h"
#include "outside/OutsideWindow.h"

namespace quillon {

/// Whether the desktop knew a program for it. With some browsers that is told when they are closed.
static Task<bool> OpenOnDesktop(std::string url) {
  char program[] = "xdg-open";
  char* const command[] = {program, url.data(), nullptr};
  pid_t process = 0;
  if (posix_spawnp(&process, program, nullptr, nullptr, command, environ) != 0) co_return false;
  int status = 0;
  // WNOHANG makes waitpid return 0 while the program still runs, so each check is over at once.
  co_await Until([process, &status] { return waitpid(process, &status, WNOHANG) != 0; });
  co_return status == 0;
}

static void ShowAddress(std::string_view url) {
  // "mailto:me?subject=hi" is shown as "me". Without a "?" the count is larger than what is left,
  // and substr stops at the end.
  if (url.starts_with("mailto:")) url = url.substr(7, url.find('?') - 7);
  OutsideWindow& window = OutsideWindow::Open("AddressWindow");
  Object& card = *window.Owner().FindChild("Card");
  card.FindChild("Address/Text")->Get<Text>()->SetContent(std::string(url));
  const auto close = [&window] { window.Close(); };
  window.Back.Add(close, &window);
  card.FindChild("Close")->Get<Button>()->Clicked.Add(close, &window);
  const auto copy = [&window, address = std::string(url)] {
    Run::Current().Platform().CopyToClipboard(address);
    window.Close();
  };
  card.FindChild("Copy")->Get<Button>()->Clicked.Add(copy, &window);
}

Task<> OpenOutside(std::string url) {
  if (!co_await OpenOnDesktop(url) && !OutsideWindow::Front()) ShowAddress(url);
}

}  // namespace quillon
