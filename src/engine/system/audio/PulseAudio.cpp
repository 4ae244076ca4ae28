// A PulseAudio server need not have any output: it says so by names that are null. SDL 2.26 copies them on a thread of
// its own without looking, and the game would end with it. So SDL asks here, where they become empty.
#include <dlfcn.h>
#include <pulse/introspect.h>

#include <memory>

namespace quillon {
namespace {

struct Question {
  pa_server_info_cb_t Answer;
  void* Asker;
};

void PassOn(pa_context* server, const pa_server_info* facts, void* question) {
  const std::unique_ptr<Question> asked(static_cast<Question*>(question));
  if (!facts) return asked->Answer(server, facts, asked->Asker);
  pa_server_info whole = *facts;
  if (!whole.default_sink_name) whole.default_sink_name = "";
  if (!whole.default_source_name) whole.default_source_name = "";
  asked->Answer(server, &whole, asked->Asker);
}

}  // namespace
}  // namespace quillon

/// Takes the place of the library's own function.
extern "C" pa_operation* pa_context_get_server_info(pa_context* server, pa_server_info_cb_t answer, void* asker) {
  using namespace quillon;
  static const auto ask =
      reinterpret_cast<decltype(&pa_context_get_server_info)>(dlsym(RTLD_NEXT, "pa_context_get_server_info"));
  return ask ? ask(server, &PassOn, new Question{answer, asker}) : nullptr;
}
