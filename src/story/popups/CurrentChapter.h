#pragma once

#include <string>

#include "story/chapters/ChapterData.h"

namespace Engine {
class Image;
}

// What the popups show of the chapter in which the player is. After the story's end there is none.
namespace CurrentChapter {

int Index();
int Part();
ChapterData* Data();
bool IsLastPart();

std::string Title();
std::string Label();  // "Chapter 2"

// Puts a sprite on the image. A template is copied below it, and the image itself is switched off.
void ShowPicture(const ChapterData::ImageData& picture, Engine::Image* image);

}  // namespace CurrentChapter
