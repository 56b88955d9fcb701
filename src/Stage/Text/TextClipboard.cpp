/*
 * Text goes through SDL's clipboard while its video subsystem is initialised; otherwise one string
 * kept in the process serves all three calls.
 */
#include "Stage/Text/TextClipboard.h"

#include <SDL.h>
#include <memory>

namespace Lark::Stage::TextClipboard {

namespace {

std::string& Own()
{
    static std::string text;
    return text;
}

}

bool HasText() { return SDL_WasInit(SDL_INIT_VIDEO) ? SDL_HasClipboardText() == SDL_TRUE : !Own().empty(); }

std::string Get()
{
    if (!SDL_WasInit(SDL_INIT_VIDEO))
        return Own();
    // SDL hands over an allocated string, which has to be released with SDL_free.
    std::unique_ptr<char, decltype(&SDL_free)> const text(SDL_GetClipboardText(), &SDL_free);
    return text ? text.get() : "";
}

void Set(std::string const& text)
{
    if (!SDL_WasInit(SDL_INIT_VIDEO) || SDL_SetClipboardText(text.c_str()) != 0)
        Own() = text;
}

}
