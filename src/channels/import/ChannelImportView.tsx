import { NotBuiltYet } from '@/ui/layout/NotBuiltYet';

export interface ChannelImportViewProps {
  channelId: number;
  embedded?: boolean;
  onBack?: () => void;
}

export function ChannelImportView(props: ChannelImportViewProps) {
  return <NotBuiltYet {...props} />;
}
