#include "engine/app/notice.h"

#include <SDL2/SDL.h>

namespace engine {

void showNotice(const std::string& title, const std::string& text) {
  SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_INFORMATION, title.c_str(), text.c_str(), nullptr);
}

}  // namespace engine
