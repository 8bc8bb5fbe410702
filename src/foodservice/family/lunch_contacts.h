#pragma once
// Window: Initialize Family Lunch Contacts: students without a lunch contact get their primary contact as one.

void InitializeFamilyLunchContacts();
