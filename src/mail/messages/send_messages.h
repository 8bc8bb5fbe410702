#pragma once
// Window: Send Email Messages: one message to students and their primary contacts, each on its own, and the report of
// who was reached.

void SendEmailMessagesCommand();
