#pragma once

namespace Lark::App {

class Bootloader;

// Makes every service of Lark, in the order in which they need each other.
void StartServices(Bootloader& boot);

}
