/*
 * Writes the dialog's texts to the log and returns without an answer.
 */
#include "Core/EditorTools.h"

#include "Core/Format.h"
#include "Core/Log.h"

void Lark::EditorDialog::Ok(std::string_view title, std::string_view message, std::string_view button)
{
    Log::Info(Format::Text("EditorDialog::Ok: {0}, {1}, {2}", title, message, button));
}
