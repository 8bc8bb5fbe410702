#pragma once
// Window: Send Email Messages: one message, sent separately to students and their primary contacts, and the report of
// who was reached.

void SendEmailMessagesCommand();
